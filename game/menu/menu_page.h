#pragma once
// What one tab of the main menu shows. A page lives as long as the menu and keeps what was chosen on it; its contents
// exist only while the tab is the current one, so that what is not seen draws, asks and costs nothing.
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

    void build(const MenuKit& kit);  // for this size of the window; out of sight the page only keeps it
    void open();                     // its tab was chosen; again, if it was open before
    void close();
    bool is_open() const { return contents_ != nullptr; }
    // Fills it again. A scroll area stays where it was if one of the same name stood there before.
    void renew();

    // Something was equipped or collected: the menu shows it on its bar and on the soldier.
    Signal<> changed;
    Hangar* hall = nullptr;  // behind all pages

    virtual bool fades() const { return true; }           // in, as it opens
    virtual bool shaded() const { return true; }          // the hall lies in the dark behind it
    virtual bool hides_hall() const { return false; }     // covers it all: nobody draws it meanwhile
    virtual bool places_camera() const { return false; }  // of the hall, by itself

    void leave() override { uncover(); }

protected:
    // What lies behind the contents goes into the page itself, and what was chosen is read.
    virtual void opened() {}
    virtual void fill() = 0;
    virtual void closed() {}
    virtual void reopened() {}  // its tab was chosen once more
    virtual void keep() {}      // what only the contents know: they are about to go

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
