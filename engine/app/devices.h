#pragma once
// The window's side of input: events in, pointer, rumble and key names out.
#include <SDL.h>

#include "engine/input/input.h"

namespace engine {

class InputDevices : public Input::Device {
public:
    InputDevices(Input& input, SDL_Window* window);
    ~InputDevices() override;
    void take(const SDL_Event& event);

    void set_pointer(Input::Pointer mode) override;
    void warp(Vec2 position) override;
    void rumble(float weak, float strong, float seconds) override;
    std::string key_label(Key key) override;
    std::string pad_name() override;
    void set_typing(bool on, Rect where) override;

    static Key key_of(SDL_Scancode code);  // the number by which settings store it
    static SDL_Scancode scancode_of(Key key);

private:
    void open_pad(int index);
    Vec2 pixels_a_unit() const;
    Input& input_;
    SDL_Window* window_;
    SDL_GameController* pad_ = nullptr;
};

}  // namespace engine
