#pragma once
// What a program without a console owes to the person before it. Windows alone needs most of it; elsewhere it is
// said on the console, and the window needs no help.
#include <functional>
#include <memory>
#include <string>

struct SDL_Window;

namespace engine {

void tell_person(const std::string& text);  // in a box that he closes

// From now on a crash writes its reason and place into the error log and what the program was doing into
// "queda.dmp" in this folder, and says so.
void report_crashes(const std::string& folder);

// While somebody drags the window, Windows keeps the thread to itself: `turn` is called in between. And Shift pressed
// five times asks no question while the game is before him.
class WindowHelp {
public:
    WindowHelp(SDL_Window* window, std::function<void()> turn);
    ~WindowHelp();
    void focus_changed(bool gained);
    bool is_minimised(bool told) const;  // `told` by its events, which Windows' own answer corrects

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
