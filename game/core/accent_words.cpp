#include "game/core/accents.h"

namespace game {
namespace {

// Words that the game always means with their accents. "É" is not among them: texts write it as it is.
// clang-format off
constexpr AccentedWord kWords[] = {
    {"abobora", "abóbora"}, {"acai", "açaí"}, {"acao", "ação"}, {"acessorios", "acessórios"}, {"aco", "aço"}, {"aereo", "aéreo"},
    {"agua", "água"}, {"aguia", "águia"}, {"alcancada", "alcançada"}, {"alem", "além"}, {"alguem", "alguém"},
    {"altissima", "altíssima"}, {"amsterda", "amsterdã"}, {"apos", "após"}, {"area", "área"},
    {"armario", "armário"}, {"artico", "ártico"}, {"ate", "até"}, {"atencao", "atenção"},
    {"atras", "atrás"}, {"audio", "áudio"}, {"automatica", "automática"}, {"automatico", "automático"},
    {"avanca", "avança"}, {"avancando", "avançando"}, {"aviao", "avião"}, {"barracao", "barracão"},
    {"batalhoes", "batalhões"}, {"bau", "baú"}, {"baus", "baús"}, {"bisao", "bisão"}, {"bonus", "bônus"},
    {"botao", "botão"}, {"botijao", "botijão"}, {"bracos", "braços"}, {"bufalo", "búfalo"},
    {"cabeca", "cabeça"}, {"cacador", "caçador"}, {"cacamba", "caçamba"}, {"cadencia", "cadência"}, {"cafe", "café"},
    {"calcadao", "calçadão"}, {"camera", "câmera"}, {"cangaco", "cangaço"}, {"capitao", "capitão"}, {"carcaca", "carcaça"},
    {"carcara", "carcará"}, {"cemiterio", "cemitério"}, {"cenario", "cenário"}, {"chao", "chão"},
    {"circulo", "círculo"}, {"codigo", "código"}, {"colocacao", "colocação"}, {"colonia", "colônia"},
    {"comeca", "começa"}, {"comecando", "começando"}, {"comecar", "começar"}, {"comecou", "começou"}, {"comoda", "cômoda"},
    {"conexao", "conexão"}, {"configuracoes", "configurações"}, {"conteineres", "contêineres"},
    {"coracao", "coração"}, {"dao", "dão"}, {"deposito", "depósito"}, {"diaria", "diária"},
    {"diarias", "diárias"}, {"diario", "diário"}, {"dificil", "difícil"}, {"direcao", "direção"},
    {"distancia", "distância"}, {"distincao", "distinção"}, {"divisao", "divisão"},
    {"divisoes", "divisões"}, {"dragao", "dragão"}, {"eletrica", "elétrica"}, {"endereco", "endereço"}, {"epico", "épico"},
    {"escorpiao", "escorpião"}, {"escritorio", "escritório"}, {"escritorios", "escritórios"},
    {"espaco", "espaço"}, {"espacos", "espaços"}, {"estadio", "estádio"},
    {"esta", "está"}, {"estao", "estão"}, {"estatisticas", "estatísticas"}, {"exercito", "exército"},
    {"explosao", "explosão"}, {"fabrica", "fábrica"}, {"facil", "fácil"}, {"faisca", "faísca"},
    {"faiscas", "faíscas"}, {"falcao", "falcão"}, {"farao", "faraó"}, {"farmacia", "farmácia"}, {"fisica", "física"},
    {"fogao", "fogão"}, {"folego", "fôlego"}, {"fracoes", "frações"}, {"fumaca", "fumaça"},
    {"funcoes", "funções"}, {"furia", "fúria"}, {"galao", "galão"}, {"galpao", "galpão"}, {"gas", "gás"},
    {"gaviao", "gavião"}, {"graca", "graça"}, {"graduacao", "graduação"}, {"graficos", "gráficos"},
    {"gratis", "grátis"}, {"guara", "guará"}, {"guidao", "guidão"}, {"historico", "histórico"},
    {"holografica", "holográfica"}, {"iluminacao", "iluminação"}, {"inicio", "início"},
    {"insignia", "insígnia"}, {"instrucao", "instrução"}, {"intermediario", "intermediário"},
    {"invalido", "inválido"}, {"invisivel", "invisível"}, {"ja", "já"}, {"leao", "leão"},
    {"lendario", "lendário"}, {"lendarios", "lendários"}, {"leoes", "leões"}, {"lider", "líder"}, {"lideranca", "liderança"},
    {"logistica", "logística"}, {"luminaria", "luminária"}, {"mao", "mão"}, {"maos", "mãos"},
    {"maquina", "máquina"}, {"mascara", "máscara"}, {"maxima", "máxima"}, {"media", "média"}, {"medias", "médias"},
    {"medico", "médico"}, {"medio", "médio"}, {"memoria", "memória"}, {"mes", "mês"},
    {"metricas", "métricas"}, {"missao", "missão"}, {"missoes", "missões"}, {"moveis", "móveis"},
    {"movel", "móvel"}, {"municao", "munição"}, {"municoes", "munições"}, {"nao", "não"},
    {"nevoa", "névoa"}, {"nitidez", "nitidez"}, {"ninguem", "ninguém"}, {"niveis", "níveis"}, {"nivel", "nível"},
    {"numero", "número"}, {"oclusao", "oclusão"}, {"onca", "onça"}, {"opcoes", "opções"},
    {"otima", "ótima"}, {"ouca", "ouça"}, {"padrao", "padrão"}, {"palacio", "palácio"},
    {"pantano", "pântano"}, {"passaros", "pássaros"}, {"pecas", "peças"}, {"pelotoes", "pelotões"},
    {"pilulas", "pílulas"}, {"pocas", "poças"}, {"porem", "porém"}, {"posicao", "posição"},
    {"possivel", "possível"}, {"praca", "praça"}, {"pracas", "praças"}, {"precisao", "precisão"},
    {"predio", "prédio"}, {"predios", "prédios"}, {"premio", "prêmio"}, {"premios", "prêmios"},
    {"presidio", "presídio"}, {"prisao", "prisão"}, {"propria", "própria"}, {"proprio", "próprio"},
    {"protecao", "proteção"}, {"proxima", "próxima"}, {"proximo", "próximo"}, {"quadruplo", "quádruplo"},
    {"rapida", "rápida"}, {"rapido", "rápido"}, {"renderizacao", "renderização"},
    {"resolucao", "resolução"}, {"respiracao", "respiração"}, {"responsavel", "responsável"},
    {"ressurgencia", "ressurgência"}, {"ruinas", "ruínas"}, {"saguao", "saguão"},
    {"secundaria", "secundária"}, {"selecao", "seleção"}, {"semiautomatica", "semiautomática"},
    {"sera", "será"}, {"servico", "serviço"}, {"so", "só"}, {"sofa", "sofá"}, {"supervisao", "supervisão"},
    {"tambem", "também"}, {"tao", "tão"}, {"tatica", "tática"}, {"tatico", "tático"}, {"templario", "templário"}, {"tres", "três"},
    {"trovao", "trovão"}, {"tubarao", "tubarão"}, {"tunel", "túnel"}, {"ultima", "última"},
    {"unico", "único"}, {"util", "útil"}, {"vao", "vão"}, {"ve", "vê"}, {"veiculo", "veículo"},
    {"veiculos", "veículos"}, {"venca", "vença"}, {"versao", "versão"}, {"vibora", "víbora"},
    {"video", "vídeo"}, {"visao", "visão"}, {"vitoria", "vitória"}, {"vitorias", "vitórias"},
    {"voce", "você"}, {"volumetrica", "volumétrica"}, {"vulcao", "vulcão"}, {"zangao", "zangão"}, {"zoologico", "zoológico"},
    {"opcao", "opção"}, {"tras", "trás"}, {"nitido", "nítido"}, {"nitida", "nítida"},
    {"bussola", "bússola"}, {"relacao", "relação"}, {"arvore", "árvore"},
    {"arvores", "árvores"}, {"supressao", "supressão"}, {"explosoes", "explosões"}, {"musica", "música"},
    {"vibracao", "vibração"}, {"assistencia", "assistência"}, {"botoes", "botões"},
    {"ceu", "céu"}, {"destruida", "destruída"}, {"eolico", "eólico"}, {"estacao", "estação"},
    {"armazem", "armazém"}, {"cha", "chá"}, {"mae", "mãe"}, {"sao", "são"}, {"suavizacao", "suavização"},
    {"denuncia", "denúncia"}, {"sitio", "sítio"}, {"sabia", "sabiá"},
    {"colisoes", "colisões"}, {"gravacao", "gravação"}, {"nucleos", "núcleos"}, {"onibus", "ônibus"},
    {"relatorio", "relatório"}, {"rodoviarias", "rodoviárias"}, {"sessao", "sessão"}, {"triangulos", "triângulos"},
};
// clang-format on

}  // namespace

const std::span<const AccentedWord> Accents::WORDS{kWords};

}  // namespace game
