/*
 * Declares a set of shared finishes and the calls that dress a BodyBuilder with them. The Kit is
 * constructed from the body first, then handed unchanged to each call, so separate pieces can use
 * the same finishes.
 */
#pragma once
// Clothes and equipment for a body, each added by one call.
#include "standin/soldier_cloth.h"
#include "standin/soldier_figure.h"

namespace standin {

// Finishes that most soldiers share.
struct Kit {
    int cloth, web, hard, rubber, leather, metal, glass;
    Kit(BodyBuilder& body, Vec3 cloth_color = tone::cloth * 1.5f, Vec3 web_color = tone::webbing);
};

// Trousers and shirt default to different seeds. Soldiers can pass their own, as the 140 and 240
// for trousers in soldier_bodies.cpp do.
void add_trousers(BodyBuilder& body, const Kit& kit, uint32_t seed = 40);
void add_shirt(BodyBuilder& body, const Kit& kit, uint32_t seed = 50);
void add_boots(BodyBuilder& body, const Kit& kit);
void add_gloves(BodyBuilder& body, const Kit& kit);
void add_knee_pads(BodyBuilder& body, const Kit& kit);
void add_elbow_pads(BodyBuilder& body, const Kit& kit);
void add_plate_carrier(BodyBuilder& body, const Kit& kit);
void add_belt(BodyBuilder& body, const Kit& kit);
void add_balaclava(BodyBuilder& body, const Kit& kit);
void add_goggles(BodyBuilder& body, const Kit& kit);
void add_helmet(BodyBuilder& body, const Kit& kit);

}  // namespace standin
