/*
 * Ties two picture paths to functions that draw the needle and broad-leaf sprays and encode them
 * as PNG.
 */
#include "standin/foliage/kit/sprays.h"
#include "standin/kit/assets.h"

namespace standin {

static const Asset needles("assets/realistic/foliage/folhas_pinheiro.png",
                           [] { return write_png(needle_sprays()); });
static const Asset broad("assets/realistic/foliage/folhas_largas.png",
                         [] { return write_png(broad_sprays()); });

}  // namespace standin
