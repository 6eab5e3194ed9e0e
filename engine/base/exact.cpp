#include "engine/base/exact.h"

#include <cmath>

namespace engine::exact {

double sin(double x) { return std::sin(x); }
double cos(double x) { return std::cos(x); }
double tan(double x) { return std::tan(x); }
double atan2(double y, double x) { return std::atan2(y, x); }
double asin(double x) { return std::asin(x); }
double acos(double x) { return std::acos(x); }
double exp(double x) { return std::exp(x); }
double log(double x) { return std::log(x); }
double pow(double base, double exponent) { return std::pow(base, exponent); }
double hypot(double x, double y) { return std::hypot(x, y); }

}  // namespace engine::exact
