#pragma once
// What one tab of the main menu shows. A page lives as long as the menu and keeps what was chosen on it. Its
// contents exist only while the tab is the current one, so that other pages cost nothing.
//
//     class ShopPage : public MenuPage {
//         void opened() override { stage_ = &add<Turntable>(); }   // stays until the tab is left
//         void fill() override { add_title(contents()); }          // anew at each renew() and each size
//     };
#include "game/menu/menu_kit.h"

namespace game {

class Hangar;

class MenuPage : public Control {
public:
    MenuPage() { pointer = Pointer::ignored; }

    void build(const MenuKit& kit);  // for this size of the window; a page out of sight only keeps it
    void open();                     // its tab was chosen; is called again when it was open already
    void close();
    bool is_open() const { return contents_ != nullptr; }
    // Fills it again. A scroll area keeps its place if there was one of the same name before.
    void renew();

    // To be called when something was equipped or collected: the menu shows it on its bar and on the soldier.
    Signal<> changed;
    Hangar* hall = nullptr;  // the hall behind all pages

    virtual bool fades() const { return true; }           // fades in as it opens
    virtual bool shaded() const { return true; }          // the hall behind it is darkened
    virtual bool hides_hall() const { return false; }     // covers the whole hall, which is then not drawn
    virtual bool places_camera() const { return false; }  // places the camera of the hall by itself

    void leave() override { uncover(); }

protected:
    // Adds what lies behind the contents to the page itself, and reads what was chosen.
    virtual void opened() {}
    virtual void fill() = 0;
    virtual void closed() {}
    virtual void reopened() {}  // its tab was chosen once more
    virtual void keep() {}      // keeps what only the contents know, before they go

    Control& contents() { return *contents_; }
    MenuKit kit_;

private:
    void empty();
    void cover();
    void uncover();

    Control* contents_ = nullptr;
    Running fade_;
    bool covers_ = false;
};

}  // namespace game
