// The update of phones: the game's data is not in the installed app, and comes on the first start.
#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/json.h"
#include "engine/files/signed.h"
#include "engine/scene/resources.h"
#include "engine/scene/window.h"
#include "game/distribution/atualizador.h"
#include "game/distribution/packs.h"

namespace game {

// Fills install_ before asking for the manifest, because _on_android_manifest compares the answer
// with install_.before. Nothing is decided here: the handler picks between the menu, a download, a
// new app and a failure.
void Atualizador::_android_start() {
    if (Window::Device* device = Window::of_current().device) device->keep_screen_on(true);
    install_ = {place_.folder, ANDROID_MANIFEST, {}, {}, installed_manifest(place_.folder, ANDROID_MANIFEST)};
    status_ = "Conferindo os dados do jogo...";
    ask_manifest("manifesto_android.json", [this](const Result<Manifest>& it) { _on_android_manifest(it); });
}

// An empty list counts as no data and needs its own test, since all_of is true for an empty range.
// One missing file is enough to make the answer false.
bool Atualizador::_android_has_data() const {
    const List& files = install_.before.list("arquivos");
    return !files.empty() && std::ranges::all_of(files, [&](const Value& it) {
        // Without a damaged one the game runs all the same.
        const std::string name = it.record().text("nome");
        return place_.folder.exists(name) || place_.folder.exists(name + std::string(DAMAGED));
    });
}

void Atualizador::_on_android_manifest(const Result<Manifest>& received) {
    // An older list would bring back what was mended since.
    const bool older = received && received->build < int64_t(install_.before.real("build"));
    // With no usable list, a complete set of data is enough to play. Otherwise the start fails,
    // and the false takes away the choice to play.
    if (!received || older) {
        if (_android_has_data()) return _go_menu();
        return _fail(
            "Na primeira vez o jogo precisa de internet para baixar os dados (~2,3 GB).\n"
            "Ligue o Wi-Fi e tente de novo.",
            false);
    }
    install_.now = *received;
    has_manifest_ = true;
    if (install_.now.apk_build > APK_BUILD && !install_.now.apk.empty()) return _android_new_apk();
    std::vector<FileEntry> queue = to_download(install_.now, install_.before, place_.folder);
    // From here on codigo means the code pack that this run fetches. Were the unfiltered entry
    // left in, _android_finish would announce a new version to a player who already has that pack.
    install_.now.codigo = _android_code_entry();
    if (install_.now.codigo) queue.push_back(*install_.now.codigo);
    if (queue.empty()) {
        // Even with nothing to fetch, the packs must be mounted before the menu, unless
        // pacotes_carregados() already holds.
        if (!pacotes_carregados()) mount_new_packs();
        return _go_menu();
    }
    download(std::move(queue), install_.before.empty()
                                   ? "Baixando os dados do jogo"
                                   : printf_text("Atualizando os dados  v%s", install_.now.versao));
}

// The code pack to fetch: one for this build that is not here yet.
std::optional<CodeEntry> Atualizador::_android_code_entry() const {
    Record info = installed_manifest(place_.folder, Manifest::CODE_INFO);
    // A pack recorded for another app build is dropped together with its record. Clearing info as
    // well makes the digest comparison below fail, so a fitting pack is fetched again.
    if (!info.empty() && int64_t(info.real("apk_build")) != APK_BUILD) {
        place_.folder.remove(Manifest::CODE_PACK);
        place_.folder.remove(Manifest::CODE_INFO);
        info.clear();
    }
    const std::optional<CodeEntry>& entry = install_.now.codigo;
    if (!entry || entry->apk_build != APK_BUILD) return {};
    // Both halves count: a matching record without its pack still leads to a download.
    if (info.text("sha256") == entry->sha256 && place_.folder.exists(Manifest::CODE_PACK)) return {};
    return entry;
}

void Atualizador::_android_new_apk() {
    std::vector<Choice> choices{{"BAIXAR", [this] {
                                     if (Window::Device* device = Window::of_current().device)
                                         device->open_address(place_.server + "/" + install_.now.apk);
                                 }}};
    // Playing on is offered only if the data is complete; on a first start BAIXAR is the only
    // choice.
    if (_android_has_data()) choices.push_back({"JOGAR ASSIM MESMO", [this] { _go_menu(); }});
    say(printf_text("Nova versão do PLAXENTOR: v%s", install_.now.versao),
        "Toque em BAIXAR, instale o arquivo baixado por cima deste\n"
        "(seus dados e seu progresso continuam) e abra o jogo de novo.",
        std::move(choices));
}

// Ends the installation first and hashes the code pack afterwards, because it is read under its
// final name. CODE_INFO is written only for a matching digest, so the record does not vouch for a
// pack that differs from the manifest.
void Atualizador::_android_finish() {
    const std::optional<CodeEntry> code = install_.now.codigo;
    // The journal comes first; if it can't be written, finish() is not begun.
    if (!install_.write_journal() || !install_.finish())
        return _fail("Sem espaço ou sem permissão na pasta do jogo.", false);
    // Without a code pack this holds an error, which also keeps the test below from reaching into
    // an empty code.
    const Result<std::string> digest =
        code ? sha256_of_file(place_.folder.full_path(Manifest::CODE_PACK)) : Error{"none came"};
    if (digest && *digest == to_lower(code->sha256)) {  // else the next start fetches it again
        Record info;
        info["apk_build"] = code->apk_build;
        info["sha256"] = code->sha256;
        info["versao"] = code->versao;
        place_.folder.write_text(Manifest::CODE_INFO, write_json(info));
    }
    const std::vector<Choice> close{{"FECHAR O JOGO", [this] { game().quit(); }}};
    if (code)
        return say(printf_text("Atualização v%s pronta!", install_.now.versao),
                   "Feche o jogo e abra de novo para jogar a versão nova.", close);
    // Data alone can be used at once if no packs were loaded before; otherwise the player has to
    // open the game again.
    if (pacotes_carregados())
        return say("Dados atualizados!", "Feche o jogo e abra de novo para usar a versão nova.", close);
    mount_new_packs();
    _go_menu();
}

void Atualizador::mount_new_packs() const {
    for (const FileEntry& entry : install_.now.arquivos) mount_data_pack(place_.folder.full_path(entry.nome));
    forget_resources();  // what was looked for before may be there now
}

}  // namespace game
