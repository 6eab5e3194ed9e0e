#pragma once
// Functions that give the same bits on every machine. Code that builds the world uses these and never the C
// library's: its sine differs between processors, and a single different bit can change how many random numbers are
// used.
#include <cstdint>

namespace engine::exact {

double sin(double x);
double cos(double x);
double tan(double x);
double atan2(double y, double x);
double asin(double x);
double acos(double x);
double exp(double x);
double log(double x);
double pow(double base, double exponent);
double hypot(double x, double y);

}  // namespace engine::exact
