#pragma once
// The first screen. It brings the installation up to date, or finds at once that there is nothing to do, and then
// opens the game.
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "game/distribution/downloads.h"

namespace game {

class Atualizador : public Control {
public:
    enum class Step : uint8_t { CHECKING, DOWNLOADING, VERIFYING, RESTARTING, ERROR };
    static constexpr std::string_view URL_FILE = "servidor_atualizacao.txt";
    static constexpr float CHECK_TIMEOUT = 6;  // [s]

    // Facts about this machine; tests set their own.
    struct Place {
        // A development run, one without a display and a second game beside the first check nothing.
        bool android, checks;
        Folder folder;        // the folder that is updated
        std::string program;  // its file's name
        std::string server;
        static Place of_this_machine();
    };
    explicit Atualizador(Place place = Place::of_this_machine());

    void enter() override;
    void animate(float dt) override;
    void paint(Painter& p) override;

    Step phase() const;
    const std::string& status() const { return status_; }
    const std::string& detail() const { return detail_; }
    const std::vector<Button*>& buttons() const { return buttons_; }
    // Ends this program and starts it again, from its new files; false if that can't be begun.
    std::function<bool(const Installation&, bool again)> restart;

private:
    struct Choice {
        std::string caption;
        std::function<void()> action;
    };
    using Answered = std::function<void(const Result<Manifest>&)>;

    void start();
    void _go_menu();
    void ask_manifest(std::string file_name, Answered answered);
    void download(std::vector<FileEntry> queue, std::string status);
    void _fail(std::string message, bool can_play = true);
    void say(std::string status, std::string detail, std::vector<Choice> choices);
    void _show_buttons(std::vector<Choice> choices);
    void _try_again();
    void mount_installed_packs() const;
    std::string version_line() const;

    // --- atualizador_desktop.cpp ---------------------------------------------------------------------------
    void start_desktop();
    void take_manifest(const Result<Manifest>& received);
    void go_on_installing();  // an installation that an earlier run has begun
    void look_over();         // which of its files are there
    void turn_to_newest(const std::string& why);
    void _restart();

    // --- atualizador_android.cpp ---------------------------------------------------------------------------
    void _android_start();
    void _on_android_manifest(const Result<Manifest>& received);
    bool _android_has_data() const;
    std::optional<CodeEntry> _android_code_entry() const;
    void _android_new_apk();
    void _android_finish();
    void mount_new_packs() const;

    Place place_;
    Installation install_;
    Downloads downloads_{*this};
    Step step_ = Step::CHECKING;
    bool has_manifest_ = false, resumed_ = false, untouched_ = true;
    std::string status_ = "Procurando atualizações...", detail_;
    std::vector<Button*> buttons_;
    TexturePtr logo_;
    float time_ = 0;  // [s] since it opened
    std::unique_ptr<Aside> look_;
    std::shared_ptr<Installation::State> found_;
};

}  // namespace game
