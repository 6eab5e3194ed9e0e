// The update of the game's own folder.
#include "engine/scene/window.h"
#include "game/distribution/atualizador.h"

namespace game {

void Atualizador::start_desktop() {
    install_ = {
        place_.folder, LOCAL_MANIFEST, place_.program, {}, installed_manifest(place_.folder, LOCAL_MANIFEST)};
    if (place_.server.empty() || install_.before.empty()) return later([this] { _go_menu(); });
    ask_manifest("manifesto.json", [this](const Result<Manifest>& it) { take_manifest(it); });
}

void Atualizador::take_manifest(const Result<Manifest>& received) {
    constexpr std::string_view PROBE = ".teste_escrita";
    if (!received || received->build <= int64_t(install_.before.real("build"))) return _go_menu();
    install_.now = *received;
    has_manifest_ = true;
    if (!place_.folder.write_text(PROBE, "")) {
        const std::string full = full_disk(place_.folder, 1);
        return _fail(!full.empty() ? full
                                   : "Sem permissão para atualizar a pasta do jogo.\n"
                                     "Mova a pasta do PLAXENTOR para Documentos ou para a Área de Trabalho.");
    }
    place_.folder.remove(PROBE);
    download(to_download(install_.now, install_.before, place_.folder), version_line());
}

// The journal of an installation lies there: it is ended before the game opens, with files of one release.
void Atualizador::go_on_installing() {
    const std::string_view name = place_.android ? ANDROID_MANIFEST : LOCAL_MANIFEST;
    Result<Installation> begun = Installation::found(place_.folder, name, place_.program);
    if (!begun) {  // cut while it was written: nothing has moved yet
        place_.folder.remove(std::string(name) + std::string(NEW_FILE));
        return place_.android ? _android_start() : start_desktop();  // even if it could not be removed
    }
    install_ = std::move(*begun);
    has_manifest_ = true;
    if (place_.android) install_.now.codigo = _android_code_entry();  // another build's is none of ours
    if (Machine::argument("retomada") == "1" && !std::exchange(resumed_, true)) {
        untouched_ = false;
        return _fail(
            "Um arquivo do jogo está em uso por outro programa.\n"
            "Feche os outros programas ou reinicie o computador e tente de novo.",
            false);
    }
    resumed_ = true;
    look_over();
}

void Atualizador::look_over() {
    status_ = "Atualização pronta! Reiniciando o jogo...";
    found_ = std::make_shared<Installation::State>();
    look_ = std::make_unique<Aside>(
        [install = install_, found = found_](Hashing& progress) { *found = install.look(progress); });
}

// A half-installed release lacks a file, and the server may have none of its files any more. The game can't be played
// with files of two releases, so it goes on to the one that the server has now.
void Atualizador::turn_to_newest(const std::string& why) {
    step_ = Step::CHECKING;
    status_ = "Procurando atualizações...";
    ask_manifest("manifesto.json", [this, why](const Result<Manifest>& newest) {
        const bool another = newest && newest->build != install_.now.build &&
                             newest->build >= int64_t(install_.before.real("build"));
        if (another && install_.turn_to(*newest)) return look_over();
        _fail(why + "\nSe continuar assim, baixe o jogo inteiro de novo. Seu progresso não se perde.", false);
    });
}

void Atualizador::_restart() {
    if (place_.android) return _android_finish();
    step_ = Step::RESTARTING;
    status_ = "Atualização pronta! Reiniciando o jogo...";
    if (!install_.write_journal()) return _fail("Sem espaço ou sem permissão na pasta do jogo.", untouched_);
    after(*this, 0.8f, [this] {
        if (!restart(install_, resumed_))
            _fail("O jogo não conseguiu reiniciar. Feche-o e abra de novo para terminar a atualização.",
                  untouched_);
    });
}

}  // namespace game
