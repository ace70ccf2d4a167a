// Part of every program that draws: the leak checker would blame us for what the GL driver keeps once it is unloaded.
extern "C" __attribute__((weak)) int dlclose(void*) noexcept { return 0; }
