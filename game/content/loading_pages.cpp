// The pictures and tips that a loading screen turns over.
#include "game/content/loading_screen.h"

namespace game {
namespace {

// The first field is compared with the screen's art key. The second becomes a file name:
// "loading_vale" is read from assets/ui/loading_vale.png. Rows whose file does not exist are
// skipped, and the rows of one key are shuffled, so their order here has no meaning.
// LoadingScreen::create looks for a key in this table alone and falls back to "br" if it finds
// none, so content with a night picture needs a row here too.
constexpr LoadingArt kArts[] = {
    {"br", "loading_vale", "VALE  ·  VILA CENTRAL"},
    {"br", "loading_cidade", "CIDADE GRANDE"},
    {"br", "loading_favela", "FAVELA DO MORRO"},
    {"br", "loading_estadio", "ESTADIO"},
    {"br", "loading_castelo", "CASTELO DO MORRO"},
    {"br", "loading_amanhecer", "CIDADE GRANDE  ·  AMANHECER"},
    {"br", "loading_praia", "PRAIA"},
    {"br", "loading_londres", "LONDRES"},
    {"br", "loading_destruida", "CIDADE DESTRUIDA"},
    {"br", "loading_vila_antiga", "VILA ANTIGA"},
    {"tdm", "loading_tdm_1", "VILA"},
    {"tdm", "loading_tdm_2", "VILA  ·  PRACA"},
    {"tdm", "loading_tdm_3", "VILA  ·  RUAS"},
    {"galpao", "loading_galpao_1", "GALPAO"},
    {"galpao", "loading_galpao_2", "GALPAO  ·  ESCRITORIOS"},
    {"galpao", "loading_galpao_3", "GALPAO  ·  CONTEINERES"},
    {"industrial", "loading_industrial_1", "INDUSTRIAL"},
    {"industrial", "loading_industrial_2", "INDUSTRIAL"},
    {"industrial", "loading_industrial_3", "INDUSTRIAL"},
    {"deserto", "loading_deserto_1", "DESERTO  ·  BOMBSITE A"},
    {"deserto", "loading_deserto_2", "DESERTO  ·  MEIO"},
    {"deserto", "loading_deserto_3", "DESERTO  ·  PALACIO"},
    {"colonia", "loading_colonia_1", "COLONIA  ·  BOMBSITE B"},
    {"colonia", "loading_colonia_2", "COLONIA  ·  MEIO"},
    {"colonia", "loading_colonia_3", "COLONIA  ·  A PRINCIPAL"},
};
// Shown in place of the day pictures, not mixed with them, once the weather says night. If no row
// of the key has a file, the day pictures are taken. Several night rows of one key would be shown
// in the order of this table.
constexpr LoadingArt kNightArts[] = {
    {"br", "loading_noite", "CIDADE GRANDE  ·  NOITE"},
    {"tdm", "loading_tdm_noite", "VILA  ·  NOITE"},
    {"deserto", "loading_deserto_noite", "DESERTO  ·  NOITE"},
    {"colonia", "loading_colonia_noite", "COLONIA  ·  NOITE"},
    {"galpao", "loading_galpao_noite", "GALPAO  ·  NOITE"},
    {"industrial", "loading_industrial_noite", "INDUSTRIAL  ·  NOITE"},
};

// At most two wrapped lines of a tip are drawn, each 572 units wide at size 22; words beyond that
// are dropped. At least one tip must pass Accents::can_be_done, since the screen takes its index
// modulo the number that do.
constexpr std::string_view kTips[] = {
    "Deitado ({Z|prone}) no mato alto, os bots só te veem de muito perto.",
    "As snipers matam com um tiro na cabeça, com ou sem colete.",
    "Tecla {4|grenade} pega a granada; aperte {4|grenade} de novo para trocar para a fumaça.",
    "A vida não volta sozinha: pegue pilulas ({5|heal}) e placas de colete ({X|plate}).",
    "Segure {Q|lean_left} ou {E|lean_right} para inclinar e espiar pela quina sem sair da cobertura.",
    "Faca ({3|weapon_3}) pelas costas: a estocada ({botão direito|ads}) mata na hora.",
    "Mirar, agachar e deitar diminuem o recuo das armas.",
    "Baús brilham e fazem barulho: siga o som.",
    "Itens dourados (lendários) dão mais dano que os cinzas.",
    "Ouça os passos: o som muda na grama, no concreto e na madeira.",
    "No fim da partida a zona ANDA pelo mapa: fique de olho na linha tracejada.",
    "À noite, a lanterna ({L|flashlight}) ilumina, mas deixa você visível de longe.",
    "No meio do rio você nada: sem atirar, mas dá para fugir pela água.",
    "O avião laranja de suprimentos solta a metralhadora Rambo.",
    "Portas de madeira não seguram bala, só tiram parte do dano. Aperte {F|interact} para abrir e fechar.",
    "Na Cidade Grande, as tirolesas ({F|interact}) atravessam por cima das ruas.",
    "A mira 2x é aberta: dá para ver em volta enquanto mira.",
    "Ao sair do veículo em movimento, pule longe das rodas.",
};

}  // namespace

// The spans take their lengths from the arrays, so a new row needs no other change.
const std::span<const LoadingArt> LoadingScreen::ARTS = kArts;
const std::span<const LoadingArt> LoadingScreen::NIGHT_ARTS = kNightArts;
const std::span<const std::string_view> LoadingScreen::TIPS = kTips;

}  // namespace game
