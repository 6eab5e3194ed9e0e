// The least that the loop needs, until the controls stand: delete this file then.
#include "engine/ui/control.h"

namespace engine {

Ui::Ui(Game& game) : game_(game) {}
void Ui::repaint(float) {}
bool Ui::handle(const InputEvent&) { return false; }

}  // namespace engine
