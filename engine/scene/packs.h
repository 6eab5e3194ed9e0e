#pragma once
namespace engine {

// Mounts the files that the game is delivered with: "assets/..." and "shaders/...", beside the program, in a
// phone's package or, in a development tree, in the folders above it. There, assets beside the sources come before those
// that the build has made. False when there are no assets.
bool mount_packaged_files();

}  // namespace engine
