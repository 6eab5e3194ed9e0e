// The software OpenGL driver leaves 112 bytes behind when it is unloaded. Under the sanitizers these tests look for
// everything but leaks.
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }
