#pragma once
// What a program without a console owes to the person who uses it. Only Windows needs most of it; elsewhere the window
// needs no help.
#include <functional>
#include <memory>
#include <string>

struct SDL_Window;

namespace engine {

void tell_person(const std::string& text);  // in a box that the person closes

// From now on a box says after a crash in which folder its report lies. Not for servers, which nobody looks at.
void tell_of_crashes(const std::string& folder);

// While the person drags the window, Windows keeps the thread to itself: `turn` is called in between. And Shift
// pressed five times opens no question of Windows while the game has the focus.
class WindowHelp {
public:
    WindowHelp(SDL_Window* window, std::function<void()> turn);
    ~WindowHelp();
    void focus_changed(bool gained);
    // `told` is what the window's events say, which Windows' own answer corrects.
    bool is_minimised(bool told) const;

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
