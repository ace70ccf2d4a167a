// For every program that draws. The leak checker reports memory of the graphics driver as ours once the driver is
// unloaded, so this dlclose never unloads a library. It must not be a weak symbol, or the checker's own would be used.
extern "C" int dlclose(void*) noexcept { return 0; }
