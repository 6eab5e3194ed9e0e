// From one release to the next, over a server of this machine, cut at every step.
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/json.h"
#include "game/distribution/atualizador.h"
#include "game/distribution/build_settings.h"
#include "game/distribution/packs.h"
#include "game/shared/user_data.h"
#include "tests/support/temp_folder.h"
#include "tests/support/web_server.h"

using namespace game;

namespace {

using Texts = std::map<std::string, std::string>;

// Together the two releases hold each kind of change: "jogo" and both packs differ, "velho.txt"
// goes, a file in a new folder comes, and "same.txt" stays. That makes four files to fetch and
// move. The 200,000 bytes of one pack give the download some length, and the space in a name tests
// how it is written in a request.
const Texts kOld = {{"jogo", "program 1"},
                    {"dados_a.zip", "a 1"},
                    {"dados_b.zip", "b 1"},
                    {"velho.txt", "goes"},
                    {"same.txt", "same"}};
const Texts kNew = {{"jogo", "program two"},
                    {"dados_a.zip", std::string(200'000, 'a')},
                    {"dados_b.zip", "b 2"},
                    {"textos/novo texto.txt", "comes"},
                    {"same.txt", "same"}};

// Names, sums and sizes are taken from the texts themselves, so a manifest made here fits its
// files. A test that wants a mismatch changes the served file afterwards.
std::string manifest_of(const Texts& files, int build) {
    List list;
    for (const auto& [name, text] : files) {
        Record entry;
        entry["nome"] = name;
        entry["sha256"] = sha256_of(text);
        entry["tamanho"] = text.size();
        list.push_back(entry);
    }
    Record manifest;
    manifest["build"] = build;
    manifest["versao"] = std::to_string(build);
    manifest["arquivos"] = list;
    return write_json(manifest);
}

// A player's folder and the server beside it, with a key pair of their own. The public key goes
// into settings that the whole process shares, so the destructor clears it again; otherwise the
// next test would begin with the key of this one.
struct Update {
    TempFolder temp;
    SigningKeys keys = new_signing_keys();
    WebServer server;
    Folder folder{temp.path};

    Update() { BuildSettings::get().update_key = keys.open; }
    ~Update() { BuildSettings::get().update_key.clear(); }

    // Writes the files and the manifest as a finished installation has them. Files from an earlier
    // call that are not named here stay in the folder.
    void install(const Texts& files, int build) {
        for (const auto& [name, text] : files) folder.write_text(name, text);
        folder.write_text(LOCAL_MANIFEST, manifest_of(files, build));
    }
    void publish(const std::string& manifest, const Texts& files,
                 const std::string& name = "manifesto.json") {
        server.pages()["/" + name] = {.body = manifest};
        // The signature covers the manifest's name together with its text, so one made for another
        // manifest name does not fit. Passing no files publishes a release whose downloads all
        // fail.
        const Bytes signature = signature_of(keys.secret, signed_text(name, manifest));
        server.pages()["/" + name + ".sig"] = {
            .body = std::string(reinterpret_cast<const char*>(signature.data()), signature.size())};
        for (const auto& [file, text] : files)
            server.pages()["/" + replaced(file, " ", "%20")] = {.body = text};
    }
    // Compares the whole folder except the manifest, so a file too many fails as well, such as a
    // ".novo" left behind or an old file not deleted.
    bool holds(const Texts& files) {
        Texts found;
        for (const auto& it : std::filesystem::recursive_directory_iterator(temp.path)) {
            const std::string name = std::filesystem::relative(it.path(), temp.path).string();
            if (it.is_regular_file() && name != LOCAL_MANIFEST) found[name] = *folder.read_text(name);
        }
        return found == files;
    }
};

// One start of the game: what its first screen comes to.
struct Start {
    Game game;
    Game::Use use{game};
    Atualizador* screen = nullptr;
    bool restarted = false, restarts = true;

    explicit Start(const Folder& folder, std::string server, bool android = false) {
        game.register_scene("menu", [] { return make<Object>(); });
        // The scene is made in a later turn, so the folder and the server are captured by copy.
        game.register_scene("first", [=, this] {
            auto made =
                make<Atualizador>(Atualizador::Place{android, true, folder, android ? "" : "jogo", server});
            made->restart = [this](const Installation& it, bool) {
                // Stands in for starting the program again: it ends the installation and notes the
                // outcome. With restarts off, finish() is not even called, so everything it would
                // have moved stays as it was.
                return restarted = restarts && it.finish();
            };
            // The scene owns the screen, and this pointer serves only while that scene lasts. That
            // is why end() looks for the menu before it touches the screen.
            screen = made.get();
            return made;
        });
        game.change_scene("first");
    }
    // "menu", "restart", "error" or "?"
    std::string end() {
        // 30,000 turns with 2 ms of sleep make the minute. Game time runs ten times as fast, at 20
        // ms a turn, while the sleep gives the transfers real time to go on.
        for (int i = 0; i < 30'000; ++i) {  // a minute
            game.turn(0.02);
            if (game.scene_name() == "menu") return "menu";
            if (restarted) return "restart";
            if (screen->phase() == Atualizador::Step::ERROR) return "error: " + screen->detail();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return "?";
    }
};

// Each call is a new start of the game over the same folder, so what one start leaves on disk is
// what the next one finds. Without a server, requests go to a local port where none of the tests
// listens.
std::string start(Update& update, bool with_server = true) {
    return Start(update.folder, with_server ? update.server.address() : "http://127.0.0.1:9").end();
}

}  // namespace

TEST(Updater, GoesFromOneReleaseToTheNext) {
    Update update;
    update.install(kOld, 1);
    update.publish(manifest_of(kNew, 2), kNew);
    EXPECT_EQ(start(update), "restart");
    // Also shows that "velho.txt" is gone and that no downloaded file remains under its temporary
    // name.
    EXPECT_TRUE(update.holds(kNew));
    const auto may = std::filesystem::status(update.folder.full_path("jogo")).permissions();
    EXPECT_NE(may & std::filesystem::perms::owner_exec, std::filesystem::perms::none);  // it starts again
    EXPECT_EQ(start(update), "menu");  // nothing is newer now
}

TEST(Updater, OpensTheGameWhenThereIsNothingToBelieve) {
    const std::string sound = manifest_of(kNew, 2);
    struct Case {
        const char* what;
        std::function<void(Update&)> spoil;
    };
    // Each case begins with a correct release and spoils one thing. The outcome must be the old
    // game, untouched and playable, and not an error screen, since a player can do nothing about a
    // bad manifest.
    for (const Case& it : std::initializer_list<Case>{
             {"no newer build", [&](Update& u) { u.publish(manifest_of(kNew, 1), kNew); }},
             {"one byte changed", [&](Update& u) { u.server.pages()["/manifesto.json"].body[20] ^= 1; }},
             {"no signature", [&](Update& u) { u.server.pages().all.erase("/manifesto.json.sig"); }},
             {"of another file",
              [&](Update& u) {
                  u.publish(sound, kNew, "manifesto_android.json");
                  // The signature itself is genuine and made with the right key over the same
                  // text. It fails because it was made for another name.
                  u.server.pages()["/manifesto.json.sig"] = u.server.pages()["/manifesto_android.json.sig"];
              }},
             {"of another key", [&](Update&) { BuildSettings::get().update_key = new_signing_keys().open; }},
             {"no key in the build", [&](Update&) { BuildSettings::get().update_key.clear(); }},
             {"a page to log in", [&](Update& u) { u.server.pages()["/manifesto.json"].body = "<html>"; }}}) {
        Update update;
        update.install(kOld, 1);
        update.publish(sound, kNew);
        it.spoil(update);
        EXPECT_EQ(start(update), "menu") << it.what;
        EXPECT_TRUE(update.holds(kOld)) << it.what;
    }
}

TEST(Updater, RefusesNamesThatWouldLeaveTheFolderOrTheScript) {
    // Besides paths that lead out of the folder, this covers characters with a meaning in a batch
    // script, letters beyond ASCII, and names the updater uses for itself, such as those that end
    // in ".novo".
    for (const char* name :
         {"../x", "/x", "C:/x", "a\\b", "a\"b", "a%b", "a&b", "a|b", "a<b", "a^b", "a/", "a//b", "ção",
          "x.novo", "Atualizar.bat", "versao_instalada.json", "codigo.json", ""})
        EXPECT_FALSE(updatable_name(name)) << name;
    for (const char* name : {"dados_1.zip", "textos/novo texto.txt", "a-b_(c).dll"})
        EXPECT_TRUE(updatable_name(name));
    // On Windows these two names are one file, so the manifest as a whole is refused.
    EXPECT_FALSE(Manifest::read(manifest_of({{"a.txt", ""}, {"A.TXT", ""}}, 2)));
}

TEST(Updater, AsksAgainThreeTimesAndThenLeavesTheChoice) {
    Update update;
    update.install(kOld, 1);
    update.publish(manifest_of(kNew, 2), kNew);
    // Three bytes like the real one, so a check of the size would pass and the sum has to find it.
    update.server.pages()["/dados_b.zip"].body = "b X";  // of the right length
    Start game(update.folder, update.server.address());
    EXPECT_EQ(game.end(),
              "error: O arquivo dados_b.zip chegou com defeito.\nConfira sua internet e tente de novo.");
    EXPECT_EQ(std::ranges::count(update.server.asked(), "/dados_b.zip", &WebServer::Asked::path), 3);
    // The second button, to play without the update, is offered because no file has been moved yet
    // and the old release is still whole.
    ASSERT_EQ(game.screen->buttons().size(), 2u);
    game.screen->buttons()[1]->clicked();  // "JOGAR SEM ATUALIZAR"
    EXPECT_EQ(game.end(), "menu");
    // What was checked before need not come again.
    update.server.pages()["/dados_b.zip"].body = "b 2";
    EXPECT_EQ(start(update), "restart");
    // One request over both starts: the large pack was fetched and checked in the first, and the
    // second uses it from the disk.
    EXPECT_EQ(std::ranges::count(update.server.asked(), "/dados_a.zip", &WebServer::Asked::path), 1);
    EXPECT_TRUE(update.holds(kNew));
}

TEST(Updater, NamesTheDiskWhenItCannotBeWritten) {
    Update update;
    update.install(kOld, 1);
    update.publish(manifest_of(kNew, 2), kNew);
    // Writing to /dev/full fails as on a full disk. The link sits where the download of this pack
    // is written, so the error must name this file.
    std::filesystem::create_symlink("/dev/full", update.folder.full_path("dados_b.zip.novo"));
    Start game(update.folder, update.server.address());
    EXPECT_TRUE(game.end().starts_with("error: Não foi possível gravar dados_b.zip na pasta do jogo."));
    ASSERT_EQ(game.screen->buttons().size(), 2u);
    // Trying again succeeds, so the link has to be replaced by a real file and not written through
    // once more.
    game.screen->buttons()[0]->clicked();  // "TENTAR DE NOVO"
    EXPECT_EQ(game.end(), "restart");
    EXPECT_EQ(full_disk(update.folder, 1), "");
    EXPECT_TRUE(
        full_disk(update.folder, int64_t(1) << 60).starts_with("O disco do jogo está cheio: faltam 1"));
}

TEST(Updater, PutsAFileWhereAFolderStood) {
    Update update;
    update.install({{"jogo", "1"}, {"textos/a.txt", "a"}}, 1);
    const Texts now = {{"jogo", "2"}, {"textos", "one file"}};
    update.publish(manifest_of(now, 2), now);
    EXPECT_EQ(start(update), "restart");
    // The old folder is kept whole under the name "textos.velho", so a file that a player put
    // there is not lost. The start after that shows that the renamed folder is no hindrance.
    EXPECT_TRUE(update.holds({{"jogo", "2"}, {"textos", "one file"}, {"textos.velho/a.txt", "a"}}));
    EXPECT_EQ(start(update), "menu");
}

// An update to release 2 was cut while it fetched a file, and release 3 has the old one again.
TEST(Updater, DoesNotInstallWhatAnotherUpdateLeftBehind) {
    Update update;
    update.install(kOld, 1);
    // Both releases have the same "same.txt", so it is not fetched again. If every ".novo" found
    // were moved into place, this half of a file would replace a good one.
    update.folder.write_text("same.txt.novo", "half a fi");
    update.publish(manifest_of(kNew, 3), kNew);
    EXPECT_EQ(start(update), "restart");
    EXPECT_EQ(*update.folder.read_text("same.txt"), "same");
}

TEST(Updater, KeepsAFileWhoseNameOnlyChangesItsCapitals) {
    Update update;
    update.install({{"jogo", "1"}, {"SDL2.dll", "old"}, {"velho.txt", "goes"}}, 1);
    const Result<Manifest> now = Manifest::read(manifest_of({{"jogo", "1"}, {"sdl2.dll", "new"}}, 2));
    const Installation begun{update.folder, LOCAL_MANIFEST, "jogo", *now,
                             installed_manifest(update.folder, LOCAL_MANIFEST)};
    // "SDL2.dll" must not be listed: where capitals don't count, deleting the old name would
    // delete the new file.
    EXPECT_EQ(begun.to_delete(), std::vector<std::string>{"velho.txt"});  // on Windows both are one file
}

TEST(Updater, OpensTheGameBesideAJournalThatCanNeitherBeReadNorRemoved) {
    Update update;
    update.install(kOld, 1);
    // A file below the journal's name turns that name into a folder that is not empty. It can then
    // neither be read as a file nor be removed like one.
    update.folder.write_text(std::string(LOCAL_MANIFEST) + ".novo/x", "");
    EXPECT_EQ(start(update), "menu");
}

TEST(Updater, LeavesUpdatingToTheFirstOfTwoGames) {
    Machine::set_development_run(false);
    Graphics::set_has_display(true);
    // Shown to be true first, so that the false below can come from nothing but the other game.
    // The values set here are global, hence the lines at the end that put them back.
    EXPECT_TRUE(Atualizador::Place::of_this_machine().checks);
    another_game_keeps_data = true;
    EXPECT_FALSE(Atualizador::Place::of_this_machine().checks);
    another_game_keeps_data = false;
    Graphics::set_has_display(false);
}

// What docs/publishing.md tells a publisher, from one release to the next.
TEST(Updater, FollowsAPublishersReleases) {
    Update update;
    // Lies beside the player's folder and not inside it, where holds() would count its files.
    // TempFolder does not know of it, so the test removes it at the end.
    const Folder publisher(update.temp.path + ".publisher");
    const std::string key = publisher.full_path("key"), upload = publisher.full_path("upload");
    auto release = [&](const std::string& words) {
        return std::system((RELEASE " " + words + " 2>&1").c_str()) == 0;
    };
    auto make = [&](const Texts& files, const std::string& version) {
        // Starts from an empty folder, or files of the release before would travel along in the
        // new one.
        std::filesystem::remove_all(publisher.full_path("game"));
        for (const auto& [name, text] : files) publisher.write_text("game/" + name, text);
        return release("make " + publisher.full_path("game") + " " + version + " " + upload + " " + key +
                       " " + update.server.address() + "/");
    };
    auto put_on_server = [&] {
        // Clears the server first, so it offers exactly what the upload folder holds and nothing
        // from an earlier release.
        update.server.pages().all.clear();
        for (const auto& it : std::filesystem::recursive_directory_iterator(upload))
            if (it.is_regular_file()) {
                const std::string name = std::filesystem::relative(it.path(), upload).string();
                update.server.pages()["/" + replaced(name, " ", "%20")] = {
                    .body = *Folder(upload).read_text(name)};
            }
    };
    std::filesystem::create_directories(publisher.path());
    ASSERT_TRUE(release("keys " + key));
    EXPECT_FALSE(release("keys " + key)) << "players would believe nobody any more";
    BuildSettings::get().update_key = trimmed(*publisher.read_text("key.pub"));

    ASSERT_TRUE(make(kOld, "1.0"));
    put_on_server();
    std::filesystem::copy(publisher.full_path("game"), update.temp.path,  // what a player has unpacked
                          std::filesystem::copy_options::recursive);
    const std::string address = trimmed(*update.folder.read_text(Atualizador::URL_FILE));
    // The file holds the address with the slash that make() was given at its end, while Start
    // expects one without it.
    auto start_game = [&] { return Start(update.folder, address.substr(0, address.size() - 1)).end(); };
    EXPECT_EQ(start_game(), "menu");

    ASSERT_TRUE(make(kNew, "1.1"));
    put_on_server();
    EXPECT_EQ(start_game(), "restart");
    // The address file is part of the installation but not of kNew, so the exact comparison would
    // fail over it.
    update.folder.remove(Atualizador::URL_FILE);
    EXPECT_TRUE(update.holds(kNew));
    EXPECT_EQ(start_game(), "menu");
    // Release 1.1 has a folder "textos", and here a file takes its name.
    EXPECT_FALSE(make({{"jogo", "3"}, {"textos", "a file"}}, "1.2")) << "older games could not install it";

    // The last release comes from a machine whose clock ran ahead, and this one has never made any.
    constexpr int64_t kAhead = 9'912'312'359;
    // Raises the build in the published manifest and signs it anew with the publisher's key. Text
    // and signature must change together, or the release tool would meet a manifest that doesn't
    // fit its signature.
    Record list = *read_json(update.server.pages()["/manifesto.json"].body)->as<Record>();
    list["build"] = kAhead;
    const std::string text = write_json(list), secret = trimmed(*publisher.read_text("key"));
    const Bytes signature = signature_of(secret, signed_text("manifesto.json", text));
    update.server.pages()["/manifesto.json"].body = text;
    update.server.pages()["/manifesto.json.sig"].body.assign(reinterpret_cast<const char*>(signature.data()),
                                                             signature.size());
    // Without the upload folder, the server is the one place left that tells the last build. The
    // new number must come from there: one more than kAhead, because players who have that build
    // would take a lower one for old.
    std::filesystem::remove_all(upload);
    ASSERT_TRUE(make(kNew, "1.2"));
    EXPECT_EQ(Manifest::read(*publisher.read_text("upload/manifesto.json"))->build, kAhead + 1);
    // The public key now belongs to another pair than the secret one, so games built with it would
    // reject the signature.
    publisher.write_text("key.pub", new_signing_keys().open);
    EXPECT_FALSE(make(kNew, "1.2")) << "no game would believe it";
    std::filesystem::remove_all(publisher.path());
}

// The machine goes off before one of the moves. The next start ends the installation first, with a server or without.
TEST(Updater, IsWholeAfterACutAtAnyMove) {
    const size_t moves = 4;  // changed and new files
    // From 0, where nothing has moved, to 4, where all files have and the manifest alone is
    // missing. With and without a server that makes ten runs.
    for (size_t cut = 0; cut <= moves; ++cut)
        for (const bool with_server : {false, true}) {
            Update update;
            update.install(kOld, 1);
            update.publish(manifest_of(kNew, 2), kNew);
            const Result<Manifest> now = Manifest::read(manifest_of(kNew, 2));
            Installation begun{update.folder, LOCAL_MANIFEST, "jogo", *now,
                               installed_manifest(update.folder, LOCAL_MANIFEST)};
            // Does by hand what the download does: each file that differs lies complete beside its
            // old one. With the journal written after them, the next start needs no server.
            for (const FileEntry& entry : to_download(*now, begun.before, update.folder))
                update.folder.write_text(entry.nome + ".novo", kNew.at(entry.nome));
            ASSERT_TRUE(begun.write_journal());
            std::vector<std::string> names = begun.to_move();
            ASSERT_EQ(names.size(), moves);
            // The program is the first to move, which the order of to_move() has to keep.
            EXPECT_EQ(names[0], "jogo");
            for (size_t i = 0; i < cut; ++i) update.folder.rename(names[i] + ".novo", names[i]);
            // Holds even after the last of the four moves, because the installation counts as
            // ended only when the new manifest is in place.
            EXPECT_TRUE(half_installed(update.folder));
            EXPECT_EQ(start(update, with_server), "restart") << cut;
            EXPECT_TRUE(update.holds(kNew)) << cut;
            EXPECT_EQ(start(update, with_server), "menu");
        }
}

// The script of Windows, run by wine: all of it, and cut after each of its lines. Slow, so ./test --long alone runs it.
TEST(Updater, DISABLED_ScriptIsWholeAfterACutAtAnyLine) {
    const Result<Manifest> now = Manifest::read(manifest_of(kNew, 2));
    // A first guess, so that the loop gets going. The first run() sets the true number of lines,
    // and the loop then goes on to that.
    size_t lines = 1;
    for (size_t cut = 0; cut <= lines; ++cut) {
        Update update;
        update.install(kOld, 1);
        Installation begun{update.folder, LOCAL_MANIFEST, "jogo", *now,
                           installed_manifest(update.folder, LOCAL_MANIFEST)};
        for (const FileEntry& entry : to_download(*now, begun.before, update.folder))
            update.folder.write_text(entry.nome + ".novo", kNew.at(entry.nome));
        ASSERT_TRUE(begun.write_journal());
        auto run = [&](size_t length) {
            std::vector<std::string> script = split(begun.restart_script(999'999, false), "\r\n");
            // Without the lines that start the game, since the test wants the moves and no running
            // program.
            std::erase_if(script, [](const std::string& line) { return line.starts_with("start "); });
            lines = script.size();
            script.resize(std::min(length, lines));
            update.folder.write_text("atualizar.bat", join(script, "\r\n") + "\r\n");
            const std::string command =
                "cd '" + update.temp.path + "' && WINEDEBUG=-all wine cmd /c atualizar.bat >/dev/null 2>&1";
            return std::system(command.c_str());
        };
        run(cut);
        // The script would count as a file too many in holds(), so it is removed before each
        // comparison.
        update.folder.remove("atualizar.bat");
        const bool ended = !half_installed(update.folder);
        if (ended) {  // the manifest never goes before the rest
            EXPECT_TRUE(update.holds(kNew)) << cut;
        }
        // Runs the script from its beginning over what the cut run left, so each of its lines must
        // bear being repeated. 1000 is cut down to the number of lines.
        if (!ended) run(1000);
        update.folder.remove("atualizar.bat");
        EXPECT_TRUE(update.holds(kNew)) << cut;
    }
}

TEST(Updater, FetchesWhatIsMissingOfAHalfInstalledRelease) {
    Update update;
    update.install(kOld, 1);
    update.publish(manifest_of(kNew, 2), kNew);
    const Result<Manifest> now = Manifest::read(manifest_of(kNew, 2));
    Installation{update.folder, LOCAL_MANIFEST, "jogo", *now, {}}.write_journal();
    // This pack already has its final name and the new contents, as if moved before the cut. The
    // other new files exist nowhere on the disk, so they must come from the server.
    update.folder.write_text("dados_b.zip", "b 2");
    EXPECT_TRUE(start(update, false).starts_with("error"));  // files of two releases: not without a server
    EXPECT_EQ(start(update), "restart");
    EXPECT_TRUE(update.holds(kNew));
}

// Release 2 has moved its program, one of its files is damaged, and by now the server has release 3 alone.
TEST(Updater, GoesOnToTheReleaseThatThereIsWhereAHalfInstalledOneIsGone) {
    Update update;
    update.install(kOld, 1);
    const Result<Manifest> second = Manifest::read(manifest_of(kNew, 2));
    Installation{update.folder, LOCAL_MANIFEST, "jogo", *second, {}}.write_journal();
    update.folder.write_text("jogo", kNew.at("jogo"));
    for (const char* name : {"dados_a.zip", "textos/novo texto.txt"})
        update.folder.write_text(std::string(name) + ".novo", kNew.at(name));
    // As long as the right one, so the sum must reveal it. Nothing is published yet, so it cannot
    // be replaced and the first attempt ends in an error.
    update.folder.write_text("dados_b.zip.novo", "b X");

    Start game(update.folder, update.server.address());
    EXPECT_TRUE(game.end().starts_with("error: Erro ao baixar dados_b.zip"));
    ASSERT_EQ(game.screen->buttons().size(), 1u);  // not with files of two releases
    Texts third = kNew;
    // The pack "dados_a.zip" goes back to the contents of release 1, which still lie in the
    // folder. The ".novo" beside it is of release 2 and must be dropped, not moved.
    third["jogo"] = "program 3", third["dados_a.zip"] = kOld.at("dados_a.zip"),
    third["dados_b.zip"] = "b three";
    update.publish(manifest_of(third, 3), third);
    game.screen->buttons()[0]->clicked();  // "TENTAR DE NOVO"
    EXPECT_EQ(game.end(), "restart");
    EXPECT_TRUE(update.holds(third));
    EXPECT_EQ(start(update), "menu");
}

// No file is the same in any two of the three releases, and the server lacks those of the third as well.
TEST(Updater, NeverPlaysWithFilesOfTwoReleases) {
    Update update;
    update.install({{"jogo", "1"}, {"dados_a.zip", "a 1"}}, 1);
    const Result<Manifest> second =
        Manifest::read(manifest_of({{"jogo", "two"}, {"dados_a.zip", "a two"}}, 2));
    Installation{update.folder, LOCAL_MANIFEST, "jogo", *second, {}}.write_journal();
    update.folder.write_text("jogo", "two");
    // The third manifest can be read and believed, but none of its files can be fetched. The
    // folder holds the program of release 2 with the data of release 1, so the one button is to
    // try again.
    update.publish(manifest_of({{"jogo", "third"}, {"dados_a.zip", "a third"}}, 3), {});
    Start game(update.folder, update.server.address());
    EXPECT_TRUE(game.end().starts_with("error: "));
    EXPECT_EQ(game.screen->buttons().size(), 1u);  // "TENTAR DE NOVO"
}

TEST(Updater, StaysWithItsReleaseWhereItCannotNoteDownAnother) {
    Update update;
    update.install(kOld, 1);
    const Result<Manifest> second = Manifest::read(manifest_of(kNew, 2));
    Installation begun{update.folder, LOCAL_MANIFEST, "jogo", *second, {}};
    update.folder.write_text(std::string(LOCAL_MANIFEST) + ".novo/x", "");
    // The new release must be noted on disk before it is taken up in memory. If that fails, the
    // build stays at 2, in step with the journal that is there.
    EXPECT_FALSE(begun.turn_to(*Manifest::read(manifest_of(kOld, 3))));
    EXPECT_EQ(begun.now.build, 2);
}

TEST(Packs, TheFirstFolderThatHoldsAnyIsTheOnlyOne) {
    TempFolder temp;
    Folder folder(temp.path);
    folder.make_folder("empty");
    for (const char* name : {"one/dados_a.zip", "one/dados_b.zip", "two/dados_c.zip"})
        folder.write_text(name, "no pack");
    ErrorCatcher errors;
    // The four folders are one that doesn't exist, one without packs, and two with some. None of
    // these files is a real pack, so the error lines tell which ones were tried: both of "one",
    // and not "dados_c.zip".
    mount_packs({{}, {temp.path + "/none", temp.path + "/empty", temp.path + "/one", temp.path + "/two"}});
    EXPECT_TRUE(pacotes_carregados());
    EXPECT_EQ(errors.lines, (std::vector<std::string>{"Pacote de dados com problema: dados_a.zip",
                                                      "Pacote de dados com problema: dados_b.zip"}));
    mount_packs({});
    EXPECT_FALSE(pacotes_carregados());
}

TEST(Updater, SaysSoWhenTheGameCannotStartAnew) {
    Update update;
    update.install(kOld, 1);
    update.publish(manifest_of(kNew, 2), kNew);
    Start begun(update.folder, update.server.address());
    // Makes the restart answer no before anything is moved. The downloads stay on disk, which is
    // why the next start can end the installation.
    begun.restarts = false;
    EXPECT_TRUE(begun.end().starts_with("error: O jogo não conseguiu reiniciar"));
    EXPECT_EQ(start(update), "restart");  // the next start ends it
}

namespace {

const Texts kData = {{"dados_a.zip", "data"}};

// The data's manifest with a code pack for that build of the phone's game.
std::string phone_manifest(int build, int64_t code_for, const std::string& code) {
    // The code pack stands in an entry of its own outside the list of files, with the build of the
    // app that it was made for. The updater can thus take the data and leave the code.
    Record manifest = *read_json(manifest_of(kData, build))->as<Record>();
    Record entry;
    entry["nome"] = Manifest::CODE_PACK;
    entry["sha256"] = sha256_of(code);
    entry["tamanho"] = code.size();
    entry["apk_build"] = code_for;
    manifest["codigo"] = entry;
    return write_json(manifest);
}
std::string start_phone(Update& update) { return Start(update.folder, update.server.address(), true).end(); }

}  // namespace

TEST(PhoneUpdater, FetchesItsDataAndTheCodeOfItsOwnBuildAlone) {
    engine::ErrorCatcher catcher;  // the packs of this test are none
    Update update;
    // The folder is empty and the server has nothing, so there is no older game to fall back on
    // and the menu must not open.
    EXPECT_TRUE(start_phone(update).starts_with("error: Na primeira vez"));
    auto files = kData;
    files[std::string(Manifest::CODE_PACK)] = "code";
    update.publish(phone_manifest(1, APK_BUILD + 1, "code"), files, "manifesto_android.json");
    EXPECT_EQ(start_phone(update), "menu");
    EXPECT_TRUE(update.folder.exists("dados_a.zip"));
    EXPECT_FALSE(update.folder.exists(Manifest::CODE_PACK));

    update.publish(phone_manifest(2, APK_BUILD, "code"), files, "manifesto_android.json");
    // On the phone the updater does not start the game anew but asks the player to close it. The
    // sum noted in CODE_INFO tells the next start that this code is already there.
    EXPECT_TRUE(start_phone(update).starts_with("error: Feche o jogo"));  // to start with the new code
    EXPECT_EQ(installed_manifest(update.folder, Manifest::CODE_INFO).text("sha256"), sha256_of("code"));
    EXPECT_EQ(start_phone(update), "menu");
}

TEST(PhoneUpdater, AnInstallationThatWasCutLeavesTheCodeOfThisBuildAlone) {
    engine::ErrorCatcher catcher;
    Update update;
    auto files = kData;
    files[std::string(Manifest::CODE_PACK)] = "code";
    update.publish(phone_manifest(1, APK_BUILD, "code"), files, "manifesto_android.json");
    start_phone(update);
    // The journal of a cut installation: the data is the same, but its code pack belongs to
    // another build of the app. Ending it must neither replace the code nor the note about it.
    update.folder.write_text(std::string(ANDROID_MANIFEST) + std::string(NEW_FILE),
                             phone_manifest(2, APK_BUILD + 1, "another"));
    start_phone(update);
    EXPECT_EQ(installed_manifest(update.folder, Manifest::CODE_INFO).text("sha256"), sha256_of("code"));
    EXPECT_EQ(*update.folder.read_text(Manifest::CODE_PACK), "code");
}

TEST(Packs, OneThatSomethingHasChangedIsSetAside) {
    engine::ErrorCatcher catcher;
    Update update;
    update.install(kData, 1);
    auto start_game = [&] { mount_packs({{}, {update.temp.path}}); };
    // Twice, because the second start meets whatever the first one left, and an intact pack has to
    // survive both.
    start_game();
    start_game();
    EXPECT_TRUE(update.folder.exists("dados_a.zip"));
    // The same letters in reverse keep the size at four bytes, so only the contents give the
    // change away.
    update.folder.write_text("dados_a.zip", "atad");
    start_game();
    EXPECT_FALSE(update.folder.exists("dados_a.zip"));  // and the updater fetches it again
    update.install({{"dados_a.zip", "newer"}}, 2);      // another release's is no damage
    start_game();
    EXPECT_TRUE(update.folder.exists("dados_a.zip"));
    mount_packs({});
}
