#pragma once
// Faces, and what is worn on heads.
#include "standin/soldiers/kit/gear.h"

namespace standin {

void add_balaclava(BodyBuilder& body, const Kit& kit);
void add_goggles(BodyBuilder& body, const Kit& kit);
void add_helmet(BodyBuilder& body, const Kit& kit);
void add_headset(BodyBuilder& body, const Kit& kit);

void add_bearded_face(BodyBuilder& body);
void add_sunglasses(BodyBuilder& body, const Kit& kit);
void add_cap(BodyBuilder& body);

void add_braid(BodyBuilder& body);  // below a helmet, over the left shoulder
void add_closed_helmet(BodyBuilder& body, const Kit& kit, int plate);

void add_gas_mask(BodyBuilder& body, const Kit& kit);
void add_hood(BodyBuilder& body, const Kit& kit);

}  // namespace standin
