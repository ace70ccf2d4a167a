// Stories, as an update may bring them.
#include "common/File.h"
#include "common/Json.h"
#include "engine/Stage.h"
#include "fuzz/Fuzz.h"
#include "fuzz/guided/Guided.h"
#include "fuzz/guided/Screen.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "story/StoryLibrary.h"

namespace qel {

std::vector<std::string> seeds() {
  std::vector<std::string> all;
  for (const std::string& file : dataFiles("stories")) {
    const Value stories = parseJson(readFile(file).value_or("")).value;
    // Each story becomes a file with a single entry. That keeps inputs small, and tryOut plays
    // only the first entry of the library.
    for (const auto& [name, story] : stories.members()) all.push_back(writeJson(Value::map({{name, story}})));
  }
  return all;
}

void tryOut(std::string_view input) {
  static const std::string folder = emptyDataFolder("stories", "data");
  static std::unique_ptr<TestClient> client;
  if (!client) client = std::make_unique<TestClient>();
  // The client lives on from input to input, so the file is overwritten and the library has to
  // refresh before it knows the new story.
  writeFile(folder + "/story.json", input);
  auto& library = client->client().get<StoryLibrary>();
  library.refresh();
  if (library.all().empty()) return;
  StoryAgent& stories = client->client().get<StoryDirector>().getStoryAgent();
  bool isWell = runOrRecover(*client, [&] { stories.play({library.all().begin()->first}); });
  // A story may wait for ever, so it gets at most 200 frames. An exception doesn't end the loop:
  // the remaining frames show whether the game goes on after it.
  for (int frame = 0; frame < 200 && stories.isRunning(); ++frame)
    isWell &= runOrRecover(*client, [&] {
      const auto phase = frame % 5 ? Touch::Phase::Ended : Touch::Phase::Began;
      // Of five frames, the first puts the finger down, the second lifts it and three pass without
      // a touch. 200 frames make 40 taps in the middle of a stage of 1136 by 640.
      if (frame % 5 < 2) client->client().stage().touch({.id = 1, .phase = phase, .at = {568, 320}});
      client->step();
    });
  // A story that still runs after its frames must not go on into the next input.
  if (isWell) stories.stop(), client->step();
  // After an exception the player is elsewhere.
  if (!isWell) client = nullptr;
}

}  // namespace qel
