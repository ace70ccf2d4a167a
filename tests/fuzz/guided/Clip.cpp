// Movie clips, as an update may bring them.
#include "engine/Clip.h"

#include <filesystem>

#include "common/File.h"
#include "engine/Stage.h"
#include "fuzz/Fuzz.h"
#include "fuzz/guided/Guided.h"

namespace qel {

std::vector<std::string> seeds() {
  std::vector<std::string> all;
  for (const std::string& file : dataFiles("asset/clips")) all.push_back(readFile(file).value_or(""));
  return all;
}

void tryOut(std::string_view input) {
  static const std::string folder = emptyDataFolder("asset/clips", "data") + "/";
  static int number = 0;
  // What was read once is never read again, so each clip needs a name of its own.
  const std::string name = "fuzz" + std::to_string(++number), file = folder + name + ".json";
  writeFile(file, input);
  try {
    Stage stage;
    Clip& clip = stage.root().make<Clip>(name);
    for (int i = 0; i < 20; ++i) stage.step(i % 5 ? 1 / 30.0f : 2);
    clip.play("s2");
    stage.step(1);
  } catch (const std::exception&) {
    // The game tells what is wrong with a clip.
  }
  std::filesystem::remove(file);
}

}  // namespace qel
