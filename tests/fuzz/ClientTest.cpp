// The client gets damaged messages, layouts, clips and settings.
#include <gtest/gtest.h>

#include <filesystem>

#include "app/Monkey.h"
#include "common/File.h"
#include "common/Log.h"
#include "engine/Clip.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "fuzz/Fuzz.h"
#include "qel/base/ViewRegistry.h"
#include "support/ChangeContent.h"
#include "support/DatabaseFile.h"
#include "support/ExperiencedPlayer.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

class FuzzClient : public testing::Test {
 protected:
  FuzzClient() {
    // The sink belongs to the whole process, not to this test, so the destructor has to take it
    // away again.
    Log::setSink([](auto, auto, auto) {});
  }
  ~FuzzClient() override { Log::setSink({}); }

  /// Opens a random view and taps around in it. Exceptions are no fault here, because the real program catches them and
  /// leads to the login screens. Only crashes and reports of sanitizers count.
  void look(TestClient& client) {
    std::vector<const ViewInfo*> views = client.client().views().all();
    std::erase_if(views,
                  [](const ViewInfo* view) { return view->kind != ViewKind::Area && view->kind != ViewKind::Popup; });
    const ViewInfo& view = *fuzz.pick(views);
    // Noted before the view opens, so that a report names both the view and the last damaged
    // message.
    Fuzz::noteTried(view.name + told);
    Route route;
    route.view = view.name;
    route.payload = view.sample;
    client.client().open(route);
    client.run(0.8);
    // The seed of the taps comes from `fuzz`, so QEL_SEED decides them as well.
    Monkey(client.hand(), static_cast<unsigned>(fuzz.randomBelow(1u << 30))).play(3);
  }

  void lookAround(TestClient& client, int views) {
    // Looks at least once even when the time is already over, and at most `views` times.
    do look(client);
    while (--views > 0 && fuzz.hasTime());
  }

  Fuzz fuzz;
  // The last damaged message, for the report.
  std::string told;
};

TEST_F(FuzzClient, SurvivesDamagedMessages) {
  ExperiencedPlayer home;
  // The callback holds a reference to this flag and returns no replacement while it is false. So
  // the client is built from undamaged messages, and damage begins only after its constructor.
  bool damages = false;
  TestOptions options;
  options.role = "1_1";
  options.sharesServerOf = &home;
  options.changeMessage = changeContent([&](const Envelope& message) -> std::optional<std::string> {
    if (!damages) return {};
    const std::string content = writeJson(fuzz.damaged(parseJson(message.content).value));
    // Kept in the fixture, because `look` adds it to the name of each later view.
    told = " heard " + std::to_string(message.opcode) + " " + content;
    Fuzz::noteTried(told);
    return content;
  });
  while (fuzz.hasTime()) {
    damages = false;
    TestClient client({}, options);
    damages = true;
    try {
      lookAround(client, 20);
    } catch (const std::exception&) {
    }
    // The client is destroyed at the end of this pass, so its destructor runs with the damage
    // switched off.
    damages = false;
  }
}

TEST_F(FuzzClient, SurvivesDamagedLayouts) {
  const std::vector<std::string> files = dataFiles("asset/ui");
  while (fuzz.hasTime()) {
    const std::string& file = fuzz.pick(files);
    const Value content = fuzz.damaged(parseJson(readFile(file).value_or("")).value);
    Fuzz::noteTried(file + " " + writeJson(content));
    try {
      Stage stage;
      Node& view = stage.root().add(buildLayout(content, "fuzz"));
      stage.step(1 / 30.0f);
      // The layout is adjusted again after a change of size, so damaged values pass through both
      // building and adjusting.
      stage.resize({1386, 640}, {0, 0, 1386, 640});
      adjustLayout(view);
      stage.step(1);
    } catch (const std::exception&) {
    }
  }
}

TEST_F(FuzzClient, SurvivesDamagedClips) {
  const std::vector<std::string> files = dataFiles("asset/clips");
  // Taken before `emptyDataFolder` switches the data folder, like the list of files above.
  // Afterwards the way back would be lost and the clips folder empty.
  const std::string whole = dataPath(".");
  // Clips are found by name, so the damaged ones need a data folder of their own.
  const std::string clips = emptyDataFolder("asset/clips", testing::TempDir() + "fuzz-data") + "/";
  for (int number = 0; fuzz.hasTime(); ++number) {
    const std::string& file = fuzz.pick(files);
    const std::string content = writeJson(fuzz.damaged(parseJson(readFile(file).value_or("")).value));
    Fuzz::noteTried(file + " " + content);
    const std::string name = "fuzz" + std::to_string(number);
    ASSERT_TRUE(writeFile(clips + name + ".json", content));
    try {
      Stage stage;
      Clip& clip = stage.root().make<Clip>(name);
      // Every fifth step, beginning with the first, lasts 2 seconds and the others a thirtieth. Of
      // the 30 steps 6 are long, which makes the clip skip far ahead between normal frames.
      for (int i = 0; i < 30; ++i) stage.step(i % 5 ? 1 / 30.0f : 2);
      clip.play("s2");
      stage.step(1);
    } catch (const std::exception&) {
    }
    std::filesystem::remove(clips + name + ".json");
  }
  // The data folder is shared by the whole process, so later tests need the full one back.
  setDataFolder(whole);
}

TEST_F(FuzzClient, SurvivesDamagedSettings) {
  const std::string file = testing::TempDir() + "settings.db";
  removeDatabase(file);
  ExperiencedPlayer home;
  TestOptions options;
  options.role = "1_1";
  options.sharesServerOf = &home;
  options.storageFile = file;
  {
    // These visits let the client fill its storage, so that there are rows to damage. The block
    // closes the client before the file is opened directly.
    TestClient client({}, options);
    for (int views = 0; views < 10; ++views) look(client);
  }
  while (fuzz.hasTime()) {
    {
      // The block closes the database before the next client opens it. The file isn't reset
      // between rounds, so damage can pile up. Each row is changed with a chance of one half.
      Database settings(file);
      for (const auto& row : notEmpty(settings.query("SELECT key FROM storage")))
        if (fuzz.randomBelow(2))
          settings.run("UPDATE storage SET value = ? WHERE key = ?", {writeJson(fuzz.edgeValue()), row[0]});
    }
    try {
      // Built inside the try, unlike in SurvivesDamagedMessages, because the settings are damaged
      // before the client starts.
      TestClient client({}, options);
      lookAround(client, 10);
    } catch (const std::exception&) {
    }
  }
}

}  // namespace
}  // namespace qel
