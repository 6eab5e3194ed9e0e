#pragma once
// The functions of OpenAL. On Windows they are looked up in the OpenAL32.dll beside the program when the first
// sound card is opened, so that the game starts without it and stays silent.
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

namespace engine {

#ifdef _WIN32
// Pointers with the names of the functions; code in this namespace finds the pointers first.
// clang-format off
#define OPENAL_FUNCTIONS(each) \
    each(alBufferData) each(alBufferiv) each(alDeleteBuffers) each(alDeleteSources) each(alDistanceModel) \
    each(alGenBuffers) each(alGenSources) each(alGetBufferi) each(alGetError) each(alGetProcAddress) \
    each(alGetSourcef) each(alGetSourcei) each(alSourcePlay) each(alSourceStop) each(alSourcef) \
    each(alSourcefv) each(alSourcei) \
    each(alcCloseDevice) each(alcCreateContext) each(alcDestroyContext) each(alcGetIntegerv) \
    each(alcGetProcAddress) each(alcGetString) each(alcIsExtensionPresent) each(alcMakeContextCurrent) each(alcOpenDevice)
// clang-format on
#define DECLARE(name) extern decltype(&::name) name;
OPENAL_FUNCTIONS(DECLARE)
#undef DECLARE
#endif

bool openal_found();  // false, with a line in the error log, when it is missing

}  // namespace engine
