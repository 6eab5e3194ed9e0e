// The paint jobs of guns, in the order of the arsenal's list.
#include "game/core/tables/weapon_skins.h"

namespace game {
namespace {

// Holds the paint data for the guns as constant arrays and hands them out as one catalogue,
// WeaponData::SKINS. The general look of a skin sits in kSkins, and 14 of its entries point
// through .real at a small array of looks tuned for a given mesh. SkinDef::real_on walks that
// array and gives the first entry whose mesh name matches, or null when the skin has none for that
// gun. The arrays have static storage and stand above kSkins because its spans refer to them.
// Metal, glow, heat and rank exist just in SkinDef, so a RealSkin cannot override them.
constexpr std::string_view kMask = "assets/guns/r_ak47_mascara_skins.png";
// Each mask image serves several skins, and .canal picks the channel by weight. In this image Rei,
// Sakura and Farao read the third channel, Deserto and Artico the first, and Canarinho the second.
// Repainting one channel therefore changes every skin that shares it. In kMask the third is shared
// by Natal, Urbano and Tigre.
constexpr std::string_view kMask2 = "assets/guns/r_ak47_mascara_skins2.png";

// clang-format off
constexpr RealSkin kRealNatal[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.7f, 0.13f, 0.14f}, .c2 = {0.2f, 0.33f, 0.22f},
     .c3 = {0.82f, 0.76f, 0.62f}, .c4 = {0.88f, 0.86f, 0.82f}, .rough = 0.55f, .mascara_skin = kMask,
     .canal = {0, 0, 1}, .estilo = 1, .desgaste = 0.9f, .cortes = {0.5f, 0.6f, 0.72f}, .escala = {7, 9, 9},
     .riscos = 0.7f, .riscado_cor = {0.35f, 0.24f, 0.14f}},
};
// Sets c4, so all four colours are in use, and leaves .cortes at the default 0.42, 0.53 and 0.74.
// A value of 0.6 falls between the second and third cut, which is the third band. The second
// channel of kMask is shared with Asteca. Scratches stay at 0, so no scratch colour is given.
constexpr RealSkin kRealCarnaval[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.82f, 0.7f, 0.22f}, .c2 = {0.1f, 0.6f, 0.66f},
     .c3 = {0.8f, 0.2f, 0.6f}, .c4 = {0.45f, 0.12f, 0.58f}, .rough = 0.42f, .mascara_skin = kMask,
     .canal = {0, 1, 0}, .estilo = 1, .desgaste = 0.8f},
};
// The one skin that reads the first channel of kMask, so that channel can be repainted without
// touching another entry. Its wear of 0.25 is the lowest among the entries that set one. The
// colours keep the order they have in the general skin: pale, red, dark.
constexpr RealSkin kRealTemplario[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.78f, 0.75f, 0.68f}, .c2 = {0.5f, 0.06f, 0.12f},
     .c3 = {0.25f, 0.24f, 0.23f}, .rough = 0.6f, .mascara_skin = kMask, .canal = {1, 0, 0}, .estilo = 0,
     .desgaste = 0.25f},
};
// Shares its mask channel and its wear of 0.35 with Sakura and Farao, but uses .estilo 0, so the
// three differ in style and colours and not in the image they read. The black c3 is written out
// because RealSkin gives a default to c4 alone.
constexpr RealSkin kRealRei[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.25f, 0.15f, 0.36f}, .c2 = {0.85f, 0.62f, 0.2f},
     .c3 = {0, 0, 0}, .rough = 0.5f, .mascara_skin = kMask2, .canal = {0, 0, 1}, .estilo = 0,
     .desgaste = 0.35f},
};
// The colours do not line up with the general skin. There c1 is the pale pink, while here c1 is a
// dark red, the pale tone moves to c2 and the pink to c3. Copying values from one to the other by
// position would swap the parts they paint. No other entry uses .estilo 5.
constexpr RealSkin kRealSakura[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.48f, 0.07f, 0.11f}, .c2 = {0.9f, 0.86f, 0.85f},
     .c3 = {0.88f, 0.6f, 0.6f}, .c4 = {0.62f, 0.63f, 0.72f}, .rough = 0.55f, .mascara_skin = kMask2,
     .canal = {0, 0, 1}, .estilo = 5, .desgaste = 0.35f, .riscos = 0.35f,
     .riscado_cor = {0.42f, 0.22f, 0.12f}},
};
// Red and teal trade places against the general skin: there c1 is teal and c3 red, here c1 is red
// and c3 teal, with gold as c2 in both. Style 4 is shared with Farao, which reads the other image.
// Wear and scratches are both high, 0.8 and 0.7, and the scratch colour is given to go with them.
constexpr RealSkin kRealAsteca[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.66f, 0.14f, 0.12f}, .c2 = {0.82f, 0.68f, 0.38f},
     .c3 = {0.06f, 0.42f, 0.38f}, .rough = 0.6f, .mascara_skin = kMask, .canal = {0, 1, 0}, .estilo = 4,
     .desgaste = 0.8f, .riscos = 0.7f, .riscado_cor = {0.33f, 0.27f, 0.15f}},
};
constexpr RealSkin kRealFarao[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.8f, 0.64f, 0.2f}, .c2 = {0.13f, 0.25f, 0.55f},
     .c3 = {0.16f, 0.17f, 0.21f}, .rough = 0.45f, .mascara_skin = kMask2, .canal = {0, 0, 1}, .estilo = 4,
     .desgaste = 0.35f, .grade = 0.35f},
};
// The only array with two meshes, and the only one that keeps .padrao at its default of 14.
// Neither entry names a .mascara_skin, so channel, style, wear and cuts have nothing to work on
// and are left out. real_on("r_m4a1") passes over the first entry and returns the second, whose
// .mascara limits the paint to the bare metal. For the other skins in this table the same call
// returns null.
constexpr RealSkin kRealSelva[] = {
    {.model = "r_ak47", .c1 = {0.035f, 0.11f, 0.035f}, .c2 = {0.09f, 0.22f, 0.05f},
     .c3 = {0.11f, 0.065f, 0.03f}, .rough = 0.75f},
    {.model = "r_m4a1", .c1 = {0.12f, 0.17f, 0.1f}, .c2 = {0.3f, 0.31f, 0.19f},
     .c3 = {0.22f, 0.165f, 0.11f}, .rough = 0.75f, .mascara = "assets/guns/r_m4a1_mascara_tinta.png"},
};
constexpr RealSkin kRealDeserto[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.52f, 0.44f, 0.35f}, .c2 = {0.7f, 0.6f, 0.45f},
     .c3 = {0.84f, 0.77f, 0.62f}, .rough = 0.65f, .mascara_skin = kMask2, .canal = {1, 0, 0}, .estilo = 1,
     .desgaste = 0.6f, .cortes = {0.36f, 0.62f, 2.0f}, .escala = {6, 9, 9}, .riscos = 0.45f,
     .riscado_cor = {0.3f, 0.27f, 0.24f}},
};
// Uses the same closed fourth band as Deserto, with a third cut of 2.0 and no c4. The second band
// is narrow, from 0.55 to 0.67, so it covers 0.12 of the range against 0.26 in Deserto. The
// colours run from light to dark, while those of Deserto run from dark to light. Scratches are the
// strongest in the table at 0.8, in a brown that stands out on the white.
constexpr RealSkin kRealArtico[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.86f, 0.87f, 0.88f}, .c2 = {0.66f, 0.7f, 0.74f},
     .c3 = {0.42f, 0.46f, 0.5f}, .rough = 0.45f, .mascara_skin = kMask2, .canal = {1, 0, 0}, .estilo = 1,
     .desgaste = 0.7f, .cortes = {0.55f, 0.67f, 2.0f}, .escala = {7, 10, 10}, .riscos = 0.8f,
     .riscado_cor = {0.24f, 0.15f, 0.09f}},
};
// The only entry with .estilo 2. It reads the same channel as Natal and Tigre, and leaves cuts,
// blotch scale and scratches at their defaults. The greys are ordered middle, light, dark, as in
// the general skin, so the two can be compared by position.
constexpr RealSkin kRealUrbano[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.42f, 0.43f, 0.44f}, .c2 = {0.66f, 0.65f, 0.61f},
     .c3 = {0.24f, 0.25f, 0.27f}, .rough = 0.55f, .mascara_skin = kMask, .canal = {0, 0, 1}, .estilo = 2,
     .desgaste = 0.7f},
};
constexpr RealSkin kRealTigre[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.8f, 0.4f, 0.12f}, .c2 = {0.06f, 0.055f, 0.05f},
     .c3 = {0.82f, 0.77f, 0.62f}, .c4 = {0.06f, 0.055f, 0.05f}, .rough = 0.5f, .mascara_skin = kMask,
     .canal = {0, 0, 1}, .estilo = 1, .desgaste = 0.45f, .cortes = {0.53f, 0.59f, 0.71f},
     .escala = {8, 4, 4}},
};
// All three channel weights are 0, so no channel of the image counts here. The image is still
// named because pattern 15 and the fields after it depend on it. Style 3 belongs to this entry
// alone. c3 repeats the c1 of the general skin, so retuning the gold means changing both places.
constexpr RealSkin kRealDourada[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.95f, 0.77f, 0.42f}, .c2 = {0.2f, 0.14f, 0.06f},
     .c3 = {0.97f, 0.83f, 0.54f}, .rough = 0.36f, .mascara_skin = kMask, .canal = {0, 0, 0}, .estilo = 3,
     .desgaste = 0.6f},
};
// Green and yellow are swapped against the general skin: yellow is c1 there and c2 here, while
// blue is c3 in both. The third cut of 2.0 keeps the fourth band out of reach, as in Deserto, so
// no c4 is needed.
constexpr RealSkin kRealCanarinho[] = {
    {.model = "r_ak47", .padrao = 15, .c1 = {0.18f, 0.42f, 0.2f}, .c2 = {0.85f, 0.72f, 0.2f},
     .c3 = {0.16f, 0.28f, 0.68f}, .rough = 0.5f, .mascara_skin = kMask2, .canal = {0, 1, 0}, .estilo = 1,
     .desgaste = 0.55f, .cortes = {0.52f, 0.6f, 2.0f}, .escala = {6, 9, 9}},
};

// A few rules hold through the table. glow2 is given exactly where .flow is above 0, since a
// moving glow runs between two colours. Each entry with .react also has a glow and an energy, as
// there must be a glow to follow the streak. Heat does not need one: aco_quente has .heat and no
// glow. The four entries with .rank come last, and vein_width gives them 0.02 instead of 0.035. An
// entry without .real has an empty span, so real_on returns null for every mesh.
constexpr SkinDef kSkins[] = {
    {.id = "filete_ouro", .name = "Filete Ouro", .pattern = 12, .c1 = {0.03f, 0.028f, 0.025f},
     .c2 = {0.09f, 0.08f, 0.065f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f,
     .glow = {1.0f, 0.72f, 0.25f}, .glow_energy = 3.4f},
    {.id = "filete_rubi", .name = "Filete Rubi", .pattern = 12, .c1 = {0.035f, 0.02f, 0.022f},
     .c2 = {0.1f, 0.05f, 0.055f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f,
     .glow = {1.0f, 0.1f, 0.14f}, .glow_energy = 3.6f},
    {.id = "filete_safira", .name = "Filete Safira", .pattern = 12, .c1 = {0.018f, 0.024f, 0.04f},
     .c2 = {0.05f, 0.07f, 0.12f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f,
     .glow = {0.15f, 0.4f, 1.0f}, .glow_energy = 3.8f},
    {.id = "filete_esmeralda", .name = "Filete Esmeralda", .pattern = 12, .c1 = {0.018f, 0.032f, 0.024f},
     .c2 = {0.05f, 0.1f, 0.07f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f,
     .glow = {0.12f, 1.0f, 0.42f}, .glow_energy = 3.4f},
    {.id = "filete_ametista", .name = "Filete Ametista", .pattern = 12, .c1 = {0.028f, 0.02f, 0.04f},
     .c2 = {0.08f, 0.055f, 0.12f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f,
     .glow = {0.66f, 0.26f, 1.0f}, .glow_energy = 3.8f},
    {.id = "filete_plasma", .name = "Filete Plasma", .pattern = 12, .c1 = {0.02f, 0.03f, 0.05f},
     .c2 = {0.06f, 0.08f, 0.12f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f,
     .glow = {0.15f, 0.85f, 1.0f}, .glow2 = {0.7f, 0.2f, 1.0f}, .glow_energy = 4.5f, .flow = 1.0f},
    {.id = "filete_lava", .name = "Filete Lava", .pattern = 12, .c1 = {0.035f, 0.022f, 0.018f},
     .c2 = {0.1f, 0.06f, 0.045f}, .c3 = {0, 0, 0}, .metal = 0.75f, .rough = 0.3f,
     .glow = {1.0f, 0.28f, 0.04f}, .glow2 = {1.0f, 0.76f, 0.18f}, .glow_energy = 4.6f, .flow = 0.6f},
    {.id = "filete_aurora", .name = "Filete Aurora", .pattern = 12, .c1 = {0.018f, 0.03f, 0.035f},
     .c2 = {0.05f, 0.09f, 0.1f}, .c3 = {0, 0, 0}, .metal = 0.8f, .rough = 0.26f, .glow = {0.2f, 1.0f, 0.6f},
     .glow2 = {0.5f, 0.35f, 1.0f}, .glow_energy = 4.4f, .flow = 0.7f},
    {.id = "filete_circuito", .name = "Filete Circuito", .pattern = 13, .c1 = {0.015f, 0.022f, 0.02f},
     .c2 = {0.045f, 0.07f, 0.06f}, .c3 = {0, 0, 0}, .metal = 0.85f, .rough = 0.24f,
     .glow = {0.2f, 1.0f, 0.55f}, .glow2 = {0.2f, 0.7f, 1.0f}, .glow_energy = 4.4f, .flow = 1.3f},
    {.id = "filete_eclipse", .name = "Filete Eclipse", .pattern = 13, .c1 = {0.015f, 0.015f, 0.025f},
     .c2 = {0.05f, 0.05f, 0.08f}, .c3 = {0, 0, 0}, .metal = 0.85f, .rough = 0.22f,
     .glow = {0.95f, 0.92f, 1.0f}, .glow2 = {0.55f, 0.2f, 1.0f}, .glow_energy = 4.6f, .flow = 0.9f},
    {.id = "natal", .name = "Natal", .pattern = 2, .c1 = {0.62f, 0.06f, 0.07f}, .c2 = {0.07f, 0.3f, 0.12f},
     .c3 = {0.92f, 0.9f, 0.86f}, .metal = 0.1f, .rough = 0.45f, .real = kRealNatal},
    {.id = "abobora", .name = "Abobora", .pattern = 5, .c1 = {0.07f, 0.05f, 0.04f},
     .c2 = {0.95f, 0.42f, 0.05f}, .c3 = {0, 0, 0}, .metal = 0.2f, .rough = 0.5f,
     .glow = {1.0f, 0.45f, 0.05f}, .glow_energy = 2.8f},
    {.id = "ano_novo", .name = "Virada", .pattern = 7, .c1 = {0.1f, 0.09f, 0.08f},
     .c2 = {0.03f, 0.03f, 0.03f}, .c3 = {0, 0, 0}, .metal = 0.9f, .rough = 0.25f,
     .glow = {1.0f, 0.8f, 0.3f}, .glow2 = {1.0f, 0.95f, 0.75f}, .glow_energy = 4.0f, .flow = 1.2f},
    {.id = "carnaval", .name = "Carnaval", .pattern = 2, .c1 = {0.95f, 0.78f, 0.1f},
     .c2 = {0.05f, 0.62f, 0.66f}, .c3 = {0.85f, 0.12f, 0.55f}, .metal = 0.15f, .rough = 0.38f,
     .real = kRealCarnaval},
    {.id = "cavaleiro", .name = "Cavaleiro", .pattern = 8, .c1 = {0.56f, 0.58f, 0.62f},
     .c2 = {0.09f, 0.09f, 0.1f}, .c3 = {0, 0, 0}, .metal = 1.0f, .rough = 0.34f},
    {.id = "templario", .name = "Templario", .pattern = 8, .c1 = {0.86f, 0.84f, 0.78f},
     .c2 = {0.6f, 0.05f, 0.07f}, .c3 = {0.25f, 0.24f, 0.23f}, .metal = 0.35f, .rough = 0.45f,
     .real = kRealTemplario},
    {.id = "rei", .name = "Rei", .pattern = 8, .c1 = {0.3f, 0.08f, 0.38f}, .c2 = {0.92f, 0.7f, 0.28f},
     .c3 = {0, 0, 0}, .metal = 0.7f, .rough = 0.32f, .real = kRealRei},
    {.id = "dragao", .name = "Dragao", .pattern = 9, .c1 = {0.3f, 0.04f, 0.03f},
     .c2 = {0.04f, 0.02f, 0.02f}, .c3 = {0, 0, 0}, .metal = 0.6f, .rough = 0.3f,
     .glow = {1.0f, 0.3f, 0.03f}, .glow_energy = 2.5f},
    {.id = "serpente", .name = "Serpente", .pattern = 9, .c1 = {0.12f, 0.3f, 0.12f},
     .c2 = {0.03f, 0.07f, 0.03f}, .c3 = {0.75f, 0.72f, 0.4f}, .metal = 0.35f, .rough = 0.34f},
    {.id = "samurai", .name = "Samurai", .pattern = 10, .c1 = {0.05f, 0.08f, 0.2f},
     .c2 = {0.8f, 0.82f, 0.86f}, .c3 = {0.7f, 0.1f, 0.08f}, .metal = 0.2f, .rough = 0.42f},
    {.id = "sakura", .name = "Sakura", .pattern = 10, .c1 = {0.93f, 0.84f, 0.85f},
     .c2 = {0.86f, 0.42f, 0.55f}, .c3 = {0.28f, 0.14f, 0.13f}, .metal = 0.1f, .rough = 0.42f,
     .real = kRealSakura},
    {.id = "asteca", .name = "Asteca", .pattern = 11, .c1 = {0.1f, 0.36f, 0.33f},
     .c2 = {0.86f, 0.66f, 0.26f}, .c3 = {0.5f, 0.12f, 0.08f}, .metal = 0.45f, .rough = 0.45f,
     .real = kRealAsteca},
    {.id = "farao", .name = "Farao", .pattern = 11, .c1 = {0.85f, 0.65f, 0.22f}, .c2 = {0.08f, 0.2f, 0.52f},
     .c3 = {0.06f, 0.06f, 0.07f}, .metal = 0.75f, .rough = 0.32f, .real = kRealFarao},
    {.id = "cangaco", .name = "Cangaco", .pattern = 11, .c1 = {0.36f, 0.2f, 0.09f},
     .c2 = {0.8f, 0.62f, 0.34f}, .c3 = {0.08f, 0.05f, 0.03f}, .metal = 0.1f, .rough = 0.7f},
    {.id = "viking", .name = "Viking", .pattern = 8, .c1 = {0.34f, 0.32f, 0.3f}, .c2 = {0.14f, 0.1f, 0.07f},
     .c3 = {0.72f, 0.6f, 0.38f}, .metal = 0.7f, .rough = 0.5f},
    {.id = "reator", .name = "Reator", .pattern = 5, .c1 = {0.05f, 0.06f, 0.055f},
     .c2 = {0.35f, 1.0f, 0.3f}, .c3 = {0, 0, 0}, .metal = 0.5f, .rough = 0.34f, .glow = {0.3f, 1.0f, 0.25f},
     .glow2 = {0.85f, 1.0f, 0.3f}, .glow_energy = 4.2f, .flow = 0.9f, .heat = true, .react = true},
    {.id = "vulcao", .name = "Vulcao", .pattern = 5, .c1 = {0.07f, 0.055f, 0.05f},
     .c2 = {1.0f, 0.3f, 0.05f}, .c3 = {0, 0, 0}, .metal = 0.25f, .rough = 0.6f,
     .glow = {1.0f, 0.22f, 0.03f}, .glow2 = {1.0f, 0.65f, 0.12f}, .glow_energy = 4.4f, .flow = 0.5f,
     .heat = true, .react = true},
    {.id = "fantasma", .name = "Fantasma", .pattern = 5, .c1 = {0.1f, 0.12f, 0.15f},
     .c2 = {0.6f, 0.85f, 1.0f}, .c3 = {0, 0, 0}, .metal = 0.3f, .rough = 0.4f, .glow = {0.55f, 0.8f, 1.0f},
     .glow2 = {0.9f, 0.95f, 1.0f}, .glow_energy = 3.2f, .flow = 0.6f, .react = true},
    {.id = "veneno", .name = "Veneno", .pattern = 9, .c1 = {0.1f, 0.06f, 0.16f},
     .c2 = {0.03f, 0.02f, 0.05f}, .c3 = {0, 0, 0}, .metal = 0.5f, .rough = 0.32f,
     .glow = {0.5f, 1.0f, 0.1f}, .glow_energy = 2.8f, .react = true},
    {.id = "selva", .name = "Selva", .pattern = 1, .c1 = {0.16f, 0.22f, 0.12f}, .c2 = {0.32f, 0.36f, 0.2f},
     .c3 = {0.25f, 0.18f, 0.11f}, .metal = 0.05f, .rough = 0.75f, .real = kRealSelva},
    {.id = "deserto", .name = "Deserto", .pattern = 1, .c1 = {0.62f, 0.5f, 0.34f},
     .c2 = {0.45f, 0.35f, 0.23f}, .c3 = {0.76f, 0.67f, 0.5f}, .metal = 0.05f, .rough = 0.78f,
     .real = kRealDeserto},
    {.id = "artico", .name = "Artico", .pattern = 1, .c1 = {0.85f, 0.88f, 0.9f}, .c2 = {0.6f, 0.66f, 0.72f},
     .c3 = {0.36f, 0.42f, 0.48f}, .metal = 0.05f, .rough = 0.65f, .real = kRealArtico},
    {.id = "urbano", .name = "Urbano", .pattern = 3, .c1 = {0.3f, 0.31f, 0.33f}, .c2 = {0.5f, 0.51f, 0.53f},
     .c3 = {0.14f, 0.14f, 0.15f}, .metal = 0.1f, .rough = 0.7f, .real = kRealUrbano},
    {.id = "tigre", .name = "Tigre", .pattern = 2, .c1 = {0.85f, 0.42f, 0.08f}, .c2 = {0.05f, 0.04f, 0.03f},
     .c3 = {0.95f, 0.85f, 0.65f}, .metal = 0.1f, .rough = 0.5f, .real = kRealTigre},
    {.id = "carbono", .name = "Carbono", .pattern = 4, .c1 = {0.03f, 0.03f, 0.035f},
     .c2 = {0.16f, 0.16f, 0.18f}, .c3 = {0.1f, 0.1f, 0.1f}, .metal = 0.35f, .rough = 0.35f},
    {.id = "brasa", .name = "Brasa", .pattern = 5, .c1 = {0.06f, 0.05f, 0.045f}, .c2 = {1.0f, 0.45f, 0.12f},
     .c3 = {0, 0, 0}, .metal = 0.35f, .rough = 0.45f, .glow = {1.0f, 0.45f, 0.12f}, .glow_energy = 3.0f},
    {.id = "neon", .name = "Neon", .pattern = 5, .c1 = {0.04f, 0.045f, 0.06f}, .c2 = {0.3f, 0.9f, 1.0f},
     .c3 = {0, 0, 0}, .metal = 0.4f, .rough = 0.3f, .glow = {0.25f, 0.85f, 1.0f},
     .glow2 = {0.8f, 0.25f, 1.0f}, .glow_energy = 3.0f, .flow = 1.0f},
    {.id = "cromo", .name = "Cromo", .pattern = 0, .c1 = {0.85f, 0.86f, 0.88f}, .c2 = {0.85f, 0.86f, 0.88f},
     .c3 = {0.85f, 0.86f, 0.88f}, .metal = 1.0f, .rough = 0.1f},
    {.id = "dourada", .name = "Dourada", .pattern = 6, .c1 = {0.97f, 0.83f, 0.54f},
     .c2 = {0.86f, 0.68f, 0.38f}, .c3 = {0.97f, 0.83f, 0.54f}, .metal = 1.0f, .rough = 0.3f,
     .real = kRealDourada},
    {.id = "canarinho", .name = "Canarinho", .pattern = 2, .c1 = {0.98f, 0.82f, 0.08f},
     .c2 = {0.05f, 0.45f, 0.2f}, .c3 = {0.08f, 0.2f, 0.55f}, .metal = 0.15f, .rough = 0.42f,
     .real = kRealCanarinho},
    {.id = "aco_quente", .name = "Aco Quente", .pattern = 4, .c1 = {0.05f, 0.05f, 0.06f},
     .c2 = {0.13f, 0.13f, 0.15f}, .c3 = {0.1f, 0.1f, 0.1f}, .metal = 0.6f, .rough = 0.35f, .heat = true,
     .rank = true},
    {.id = "rachadura", .name = "Rachadura", .pattern = 5, .c1 = {0.06f, 0.055f, 0.05f},
     .c2 = {1.0f, 0.42f, 0.08f}, .c3 = {0, 0, 0}, .metal = 0.3f, .rough = 0.5f,
     .glow = {1.0f, 0.36f, 0.05f}, .glow_energy = 4.0f, .react = true, .rank = true},
    {.id = "magma", .name = "Magma", .pattern = 5, .c1 = {0.08f, 0.05f, 0.04f}, .c2 = {1.0f, 0.42f, 0.08f},
     .c3 = {0, 0, 0}, .metal = 0.25f, .rough = 0.55f, .glow = {1.0f, 0.3f, 0.04f},
     .glow2 = {1.0f, 0.75f, 0.2f}, .glow_energy = 5.0f, .flow = 0.5f, .heat = true, .react = true,
     .rank = true},
    {.id = "general", .name = "General", .pattern = 7, .c1 = {0.97f, 0.83f, 0.54f},
     .c2 = {0.86f, 0.68f, 0.38f}, .c3 = {0, 0, 0}, .metal = 1.0f, .rough = 0.26f,
     .glow = {1.0f, 0.45f, 0.08f}, .glow2 = {1.0f, 0.85f, 0.35f}, .glow_energy = 5.0f, .flow = 0.5f,
     .heat = true, .react = true, .rank = true},
};
// clang-format on

}  // namespace

// The strings are literals and the spans refer to static arrays, so what an entry points at lives
// as long as the program. kSkins is private to this source file, which makes the catalogue the way
// in for other code.
const Catalogue<SkinDef> WeaponData::SKINS{kSkins};

}  // namespace game
