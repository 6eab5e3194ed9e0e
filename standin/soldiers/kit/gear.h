#pragma once
// Clothes and equipment for a body, each added by one call.
#include "standin/soldiers/kit/cloth.h"
#include "standin/soldiers/kit/figure.h"

namespace standin {

// Finishes that most soldiers share.
struct Kit {
    int cloth, web, hard, rubber, leather, metal, glass;
    Kit(BodyBuilder& body, Vec3 cloth_color = tone::cloth * 1.5f, Vec3 web_color = tone::webbing);
};

void add_trousers(BodyBuilder& body, const Kit& kit, uint32_t seed = 40);
// sleeves: metres down the arm; below 0.5 the forearms are bare.
void add_shirt(BodyBuilder& body, const Kit& kit, float sleeves = 0.517f, uint32_t seed = 50);
void add_boots(BodyBuilder& body, const Kit& kit);
void add_gloves(BodyBuilder& body, const Kit& kit);
void add_knee_pads(BodyBuilder& body, const Kit& kit);
void add_elbow_pads(BodyBuilder& body, const Kit& kit);
void add_plate_carrier(BodyBuilder& body, const Kit& kit);
void add_chest_rig(BodyBuilder& body, const Kit& kit);  // magazines on a harness, no plates
void add_rucksack(BodyBuilder& body, const Kit& kit);
void add_armour(BodyBuilder& body, int plate);  // from the shoulders to the shins
void add_belt(BodyBuilder& body, const Kit& kit);

}  // namespace standin
