/*
 * Plays the stories and tutorials of the library in a test client, and checks what their scripts
 * name against the strings, the configuration and the art. ScriptNames gathers these names from a
 * script; tests that go through the whole library compare them with the data, or use them to set
 * the targets and send the signals for which a script waits. Tests of a single node take the scene
 * of a waiting story, start an action by its name and count in a callback how often it ends. Time
 * passes only when a test steps or runs the client or stage, so the moment of a tap is exact.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <optional>
#include <set>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/art/Art.h"
#include "engine/sound/SoundPlayer.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/StoryDownloader.h"
#include "story/StoryLibrary.h"
#include "story/StoryRecipes.h"
#include "story/StorySteps.h"
#include "story/nodes/BattleDialogueNode.h"
#include "story/nodes/BeamNode.h"
#include "story/nodes/FaceOwner.h"
#include "story/nodes/TypedWords.h"
#include "support/NotEmpty.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// The texts, puppets, places, signals and targets that a script names in its steps.
struct ScriptNames {
  // Keys of the texts, in the order in which the player reads them.
  std::vector<std::string> words;
  // Keys of names and other short texts, ids of heroes, names of scenery, signals and targets.
  std::set<std::string> names, puppets, places, signals, targets;
  // Set when some step has branches. A player sees just the texts of the branch that is taken,
  // while words holds those of all branches, so the words can't all be expected on the screen.
  bool branches = false;

  // Walks through a step and the steps inside it: lists, "concurrent" steps and the "do" part of
  // each branch. The order of the calls matters, because words must end up in reading order.
  void collect(const Value& step) {
    if (step.isList())
      for (const Value& inner : step.items()) collect(inner);
    // Inner steps are collected before the step's own texts are added.
    for (const Value& inner : step["concurrent"].items()) collect(inner);
    // The comma does both in each pass, so a single branch is enough to set the flag.
    for (const Value& each : step["branch"].items()) branches = true, collect(each["do"]);
    if (step.contains("wait")) signals.insert(step["wait"].text());
    if (step.contains("click")) targets.insert(step["click"].text());
    // The two hints keep their key under different members: "text" has it in "str", "say" has it
    // in "content". The first letter tells them apart. Hints that are no map are passed over.
    for (const char* hint : {"text", "say"})
      if (step[hint].isMap()) names.insert(step[hint][hint[0] == 't' ? "str" : "content"].text());
    // What follows belongs to actions of nodes. Waits, clicks and hints are already noted above.
    if (!step.contains("act")) return;
    // Only for this action does "from" name a piece of scenery.
    if (step["act"].view() == "phoneDialogue.speak" && step.contains("from")) places.insert(step["from"].text());
    // In actions with ".play" in their names, "name" can be a movement instead of a text, as "win"
    // is for playWithFrame, so it is left out there. It is the only one of the four members that
    // begins with n; the others count for all actions.
    for (const char* name : {"name", "placeName", "time", "teamName"})
      if (step["act"].view().find(".play") == std::string_view::npos || name[0] != 'n') names.insert(step[name].text());
    if (step.contains("modelId")) puppets.insert(heroOfModel(step["modelId"].view()));
    // A "content" can be one key or a list of keys. The single key is taken here, the lists below.
    if (step["content"].isText()) words.push_back(step["content"].text());
    for (const char* list : {"content", "texts"})
      for (const Value& word : step[list].items()) {
        // An entry of a list is either the key itself or a map with the key in "text", as in the
        // lines of a phone dialogue.
        words.push_back(word.isMap() ? word["text"].text() : word.text());
        // Such a map can also name its own speaker, whose puppet and name must exist, too.
        if (word.isMap()) puppets.insert(heroOfModel(word["modelId"].view())), names.insert(word["name"].text());
      }
  }
  // Takes the place and the puppets of the nodes first, then the scenes in their order. The texts
  // of the second scene therefore follow all those of the first.
  explicit ScriptNames(const StoryScript& script) {
    if (!script.place.empty()) places.insert(script.place);
    for (const StoryScript::Node& node : script.nodes)
      if (node.config.contains("modelId")) puppets.insert(heroOfModel(node.config["modelId"].view()));
    for (const StoryScript::Scene& scene : script.scenes) collect(scene.steps);
    names.erase("");
  }
};

// Both phases come with no time between them and with the same finger number, so the client takes
// them as one short tap.
void tap(TestClient& client, Vec2 at) {
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
    client.client().stage().touch({.id = 7, .phase = phase, .at = at});
}

void tap(TestClient& client) {
  // The middle comes from the actual size of the stage, so this also holds for other windows.
  const Size screen = client.client().stage().size();
  tap(client, {screen.width / 2, screen.height / 2});
}

/// Chooses an answer if there are any. They move at first, so this waits a second and then taps them all.
void answer(TestClient& client) {
  // Returns at once when no answers are shown, so callers may use it in every frame without losing
  // time.
  if (!client.shows("btn_option")) return;
  client.run(1);
  auto* scene = dynamic_cast<RootNode*>(client.client().stage().root().find("story"));
  // The answers may be gone after that second, so both the scene and the button are checked again
  // before the options are looked up.
  if (!scene || !client.shows("btn_option")) return;
  // The centers are taken in the coordinates of the world, because touches are given to the stage
  // and not to the option node.
  for (const auto& holder : scene->getChildById("option")->child("options").children())
    tap(client, holder->child("stick.btn_option").worldBounds().center());
}

// Goes through two sources: first what the scripts name, then what the points of the campaign
// name. A missing string, puppet or place is reported with the name of the story, and the test
// goes on, so one run shows all gaps.
TEST(Stories, NameOnlyTextsPuppetsAndPlacesThatExist) {
  TestClient client;
  // An empty library would let the loops below pass without a check.
  const StoryScripts& scripts = client.client().get<StoryLibrary>().all();
  ASSERT_FALSE(scripts.empty());
  ConfigReader& config = testConfig();
  for (const auto& [name, script] : scripts) {
    const ScriptNames used(*script);
    for (const std::string& word : used.words) EXPECT_TRUE(testStrings().find(word)) << name << " lacks " << word;
    for (const std::string& word : used.names) EXPECT_TRUE(testStrings().find(word)) << name << " lacks " << word;
    for (const std::string& puppet : used.puppets)
      EXPECT_TRUE(art::data("figure")["heroes"].contains(puppet)) << name << " has no puppet " << puppet;
    for (const std::string& place : used.places)
      EXPECT_TRUE(art::data("places")["places"].contains(place)) << name << " has no place " << place;
  }
  // Here the direction is reversed: the stories that the configuration names must be in the
  // library.
  for (const std::string& point : notEmpty(config.getKeysOfTable("StagePoint"))) {
    const Value& record = config.getRecordById("StagePoint", point);
    for (const char* when : {"enter", "win"})
      for (const Value& story : record["StoryLink"][when].items())
        EXPECT_TRUE(scripts.contains(story.view())) << point << " names " << story.text();
    // Unlike the lists of StoryLink, this is a single name, and a point may have none.
    const Value& battle = record["BattleStory"]["enter"];
    EXPECT_TRUE(battle.isNull() || scripts.contains(battle.view())) << point << " names " << battle.text();
  }
}

/// Wide windows show more than the story's stage, so puppets that enter later must stand further outside.
TEST(Stories, HidePuppetsThatEnterLater) {
  TestClient client;
  // Positions in scripts are parts of the stage's size, so both lengths are divided by its width.
  // The margin is what a window 1386 wide shows on one side beyond the stage, and the puppet needs
  // 60 more to be wholly out of sight.
  const float margin = (1386 / RootNode::kSize.width - 1) / 2, puppet = 60 / RootNode::kSize.width;
  for (const auto& [name, script] : notEmpty(client.client().get<StoryLibrary>().all()))
    for (const StoryScript::Node& node : script->nodes) {
      if (node.type != "RoleModel") continue;
      const double x = node.config["position"].at(0).number();
      // The distance beyond the nearer edge, negative for a puppet on the stage: x = -0.2 gives
      // 0.2, x = 1.3 gives 0.3, and x = 0.5 gives -0.5.
      const double outside = std::max(-x, x - 1);
      // Either the puppet stands on the stage from the start, or it is far enough away. Places
      // between the two would show part of it in a wide window.
      EXPECT_TRUE(outside <= 0 || outside >= margin + puppet) << name << ": " << node.id;
    }
}

/// A story such as ch9_3b_V4 belongs to a point of the campaign, here the third of map 9. The point must name it, or
/// nobody would ever see it.
TEST(Stories, OfTheCampaignArePlayedAtTheirPoints) {
  TestClient client;
  for (const auto& [name, script] : notEmpty(client.client().get<StoryLibrary>().all())) {
    int chapter = 0, number = 0;
    char half = 0;
    // The name ch9_3b_V4 gives 9, 3 and b. Names without these three parts belong to no point and
    // are passed over.
    if (std::sscanf(name.c_str(), "ch%d_%d%c_V", &chapter, &number, &half) != 3) continue;
    char point[16];
    // The numbers get two digits, so 9 and 3 become M09P03.
    std::snprintf(point, sizeof point, "M%02dP%02d", chapter, number);
    const Value& link = testConfig().getRecordById("StagePoint", point)["StoryLink"];
    // Half a is played when the player enters the point, any other half after the victory.
    const Value& names = link[half == 'a' ? "enter" : "win"];
    const bool linked = std::ranges::any_of(names.items(), [&](const Value& each) { return each.view() == name; });
    EXPECT_TRUE(linked) << point << " does not play " << name;
  }
}

/// The enemies of a battle must be known from the point's stories or its description, and by the same name as there.
TEST(Stories, IntroduceTheEnemiesOfTheirBattles) {
  TestClient client;
  const StoryScripts& scripts = client.client().get<StoryLibrary>().all();
  ConfigReader& config = testConfig();
  for (const std::string& id : notEmpty(config.getKeysOfTable("StagePoint"))) {
    const Value& point = config.getRecordById("StagePoint", id);
    if (point["Type"].view() != "NORMAL") continue;
    // Puppets and names are gathered over all stories of one point, so an enemy may appear in one
    // story and be named in another.
    std::set<std::string> there, names;
    // The description is the start of the text in which names are searched. The texts of the
    // stories are appended to it.
    std::string words = testStrings().get(point["StageDesc"].view());
    const auto read = [&](const Value& name) {
      const auto script = scripts.find(name.text());
      // Names without a script add nothing here. Whether linked stories exist is checked in
      // another test.
      if (script == scripts.end()) return;
      const ScriptNames used(*script->second);
      there.insert(used.puppets.begin(), used.puppets.end());
      names.insert(used.names.begin(), used.names.end());
      for (const std::string& word : used.words) words += testStrings().get(word);
    };
    for (const char* when : {"enter", "win"})
      for (const Value& name : point["StoryLink"][when].items()) read(name);
    read(point["BattleStory"]["enter"]);
    // Without any puppet in its stories, a point has nothing with which its enemies could be
    // compared.
    if (there.empty()) continue;
    for (const Value& army : point["StageArmy"].items())
      for (const Value& one : config.getRecordById("StageArmy", army.view())["enemies"].items()) {
        const Value& foe = config.getRecordById("StageEnemy", one["id"].view());
        const std::string hero = heroOfModel(foe["BattleModel"].view()), name = testStrings().get(foe["Name"].view());
        // Only enemies whose id begins with H are checked. A name that occurs somewhere in the
        // texts is introduction enough, and then neither the puppet nor the name plate is asked
        // for.
        if (hero.front() != 'H' || words.find(name) != std::string::npos) continue;
        EXPECT_TRUE(there.contains(hero)) << id << ": where does " << name << " come from?";
        // The key of the name is compared and not the text, so two keys with the same words count
        // as different names.
        EXPECT_TRUE(names.contains(foe["Name"].text())) << id << ": nobody has called " << hero << " " << name;
      }
  }
}

/// The name in a dialogue must stand below the speaker's face. When two stand close together, the beam of light shows
/// who speaks.
void expectNameBelowItsSpeaker(TestClient& client, const std::string& story) {
  // How much farther from the plate the speaker may stand than another puppet.
  constexpr float kShoulder = 136;
  auto* scene = dynamic_cast<RootNode*>(client.client().stage().root().find("story"));
  // Checks only when the arrow is shown and the beam is fully lit. Before that, puppets and beam
  // may still be moving, and their places would say nothing.
  if (!scene || !client.shows("speech.next_img") || scene->beam().opacity() < 255) return;
  for (const char* side : {"left", "middle", "right"}) {
    const std::string plate = "speech." + std::string(side) + "_name_panel";
    if (!client.shows(plate)) continue;
    // Plate, beam and puppets have different parents, so all of them are compared in the
    // coordinates of the world.
    const float name = scene->getChildById("dialogue")->child(plate).worldBounds().center().x;
    const float speaker = scene->beam().toWorld({scene->beam().size().width / 2, 0}).x;
    const Value puppets = scene->context().getVar("portraitIds");
    // Puppets that are still fading in or out don't count. With the plate at 300, a speaker at 320
    // passes beside another at 200, since 20 is less than 100 + 136. A speaker at 500 beside
    // another at 310 fails, since 200 isn't less than 10 + 136.
    for (const Value& id : puppets.items())
      if (const StageNode* other = scene->getChildById(id.view()); other && other->opacity() >= 255)
        EXPECT_LT(std::abs(speaker - name), std::abs(other->toWorld({}).x - name) + kShoulder)
            << story << ": " << client.text(plate) << " stands at " << id.text();
  }
}

/// Players who see nothing at all think that the game hangs, so a dark screen must be short. Texts between two scenes
/// have the red curtain behind them.
class DarkScreenCheck {
 public:
  // Must be called once after each step, because it counts calls and not time. A frame that isn't
  // dark sets the count back to 0.
  void check(TestClient& client, const std::string& story) {
    constexpr int kMostDarkFrames = 12;
    auto* scene = dynamic_cast<RootNode*>(client.client().stage().root().find("story"));
    const bool dark = scene && (hides(*scene, "curtain") || hides(*scene, "colorBg"));
    _frames = dark ? _frames + 1 : 0;
    // Fails at the moment when the count reaches 12. It then counts on, so a long dark time is
    // reported once and not in each of its frames.
    EXPECT_NE(_frames, kMostDarkFrames) << story << " shows nothing";
  }

 private:
  static bool hides(RootNode& scene, const char* sheet) {
    // The sheet and the dialogue must both exist in the scene, because the results of the lookup
    // are used without a check.
    const StageNode& node = *scene.getChildById(sheet);
    // Behind the dialogue these nodes are only scenery.
    return node.visible() && node.opacity() > 230 && node.z() > scene.getChildById("dialogue")->z();
  }
  // Dark frames in a row. Each story gets a new object, so the count doesn't run over from one
  // story to the next.
  int _frames = 0;
};

/// Players who keep tapping must get to the end of every story, and see all its texts in their order. The environment
/// variable QEL_STORY=ch1_4 plays only stories whose names begin so, and QEL_PICTURES=folder saves pictures.
TEST(Stories, PlayToTheirEnds) {
  TestClient client;
  // Home registers its entrances as targets, too. That must happen before the test sets its own.
  client.open("homeView").run(1);
  // This one node serves as the target for all clicks that the scripts ask for.
  Node& target = client.client().stage().root().make<Node>();
  target.setSize({60, 60}).setPosition(568, 320);
  client.step();
  for (const auto& [name, script] : notEmpty(client.client().get<StoryLibrary>().all())) {
    // The filter compares only the beginning of the name. Without the variable, all stories are
    // played.
    if (const char* only = std::getenv("QEL_STORY"); only && !name.starts_with(only)) continue;
    const ScriptNames used(*script);
    // Wait until the taps on the last story no longer count.
    client.run(0.5);
    // The targets are set before the story starts, since it may ask for one in its first step. The
    // click itself does nothing.
    for (const std::string& key : used.targets) client.client().guideTargets().setClickEnv(key, target, [] {});
    int ends = 0;
    // The context must be there at the end of a story that was played to its end.
    client.client().get<StoryDirector>().getStoryAgent().play({name}, [&](StoryContext* context) {
      ++ends;
      EXPECT_NE(context, nullptr);
    });
    // The number of texts seen so far. It is also the index of the next text that is expected.
    std::size_t read = 0;
    DarkScreenCheck darkScreen;
    // A story that hangs is given up after 7200 frames. Most stories end far earlier through the
    // condition on ends.
    constexpr int kFrames = 30 * 240, kTapEvery = 12;
    for (int frame = 0; frame < kFrames && ends == 0; ++frame) {
      client.step();
      darkScreen.check(client, name);
      // Only every twelfth frame reads the screen and taps, while the check for darkness above
      // sees them all.
      if (frame % kTapEvery) continue;
      // The texts must be read before the tap below, which could take them away.
      const std::vector<std::string> shown = client.texts();
      const std::size_t before = read;
      // Several texts can be on the screen at once, so this moves on as long as the next one is
      // shown. A text that appears before its turn isn't counted until those before it have been
      // seen.
      while (read < used.words.size() && std::ranges::find(shown, testStrings().get(used.words[read])) != shown.end())
        ++read;
      // No new text since the last round means that the current one has had time to settle, so the
      // places of the speakers can be compared.
      if (read == before) expectNameBelowItsSpeaker(client, name);
      // The text is complete.
      if (read == before) client.savePictureIfWanted(name + "-" + std::to_string(1000 + frame) + ".png");
      // Signals are sent again in each round, because the story may begin to wait for one at any
      // time.
      for (const std::string& signal : used.signals) client.client().guideTargets().notifyWaiting(signal);
      answer(client);
      tap(client);
    }
    EXPECT_EQ(ends, 1) << name << " does not end";
    // The first text that wasn't seen is named, which is where the order broke.
    if (!used.branches && read < used.words.size()) ADD_FAILURE() << name << " never shows " << used.words[read];
  }
}

/// A tutorial may wait for a signal that never comes, because an answer of the server was lost or an entrance is
/// closed. If the tutorial blocks the screen, the player must be able to skip it.
TEST(Tutorials, CanBeSkippedWhenTheirSignalNeverComes) {
  TestClient client;
  client.open("homeView").run(1);
  GuideAgent& tutorials = client.client().get<StoryDirector>().getGuideAgent();
  GuideTargets& targets = client.client().guideTargets();
  Node& target = client.client().stage().root().make<Node>();
  target.setSize({60, 60}).setPosition(568, 320);
  for (const auto& [name, script] : notEmpty(client.client().get<StoryLibrary>().all())) {
    const ScriptNames used(*script);
    // Each signal of a script is held back once while the others are sent. A script with three
    // signals is thus played three times, and a script without signals isn't played at all.
    for (const std::string& missing : used.signals) {
      // The targets are registered anew for each round, before the tutorial starts.
      for (const std::string& key : used.targets) targets.setClickEnv(key, target, [] {});
      tutorials.play({name});
      // Ends early when the tutorial is over, and otherwise after 1800 frames, when it is taken to
      // be stuck.
      for (int frame = 0; frame < 30 * 60 && tutorials.isGuiding(); ++frame) {
        client.step();
        if (frame % 10) continue;
        for (const std::string& signal : used.signals)
          // A player who comes home again has left the tutorial.
          if (signal != missing && (signal != "enter_home_view" || frame < 60)) targets.notifyWaiting(signal);
        tap(client);
      }
      // A tutorial may go on waiting as long as it doesn't cover the screen. With the mask there
      // must be a button to skip it.
      EXPECT_TRUE(!client.shows("guideMask") || client.shows("guideSkipButton")) << name << " waits for " << missing;
      // The next round plays the same script, so this one must be stopped and its nodes given time
      // to go.
      tutorials.stop();
      client.run(0.2);
    }
  }
}

/// Texts stay until the player taps, and then the story goes on at once.
TEST(Stories, KeepEachTextUntilATap) {
  TestClient client;
  // No callback is given, because the test looks at what is on the screen.
  client.client().get<StoryDirector>().getStoryAgent().play({"ch7_3a_V4"});
  client.run(1);
  // The first tap completes the text.
  tap(client);
  for (const char* words : {"ch7_3a_1", "ch7_3a_9"}) {
    // A minute without a tap is far longer than any text takes to appear, so a story that went on
    // by itself would be noticed.
    client.run(60);
    EXPECT_TRUE(client.shows(testStrings().get(words)));
    EXPECT_TRUE(client.shows("drapes"));
    // The text is complete by now, so one tap is enough to reach the next text, or the scene after
    // the second one.
    tap(client);
  }
  client.run(0.4);
  EXPECT_FALSE(client.shows("drapes")) << "the scene begins";
}

TEST(Stories, ShowTextsLetterByLetter) {
  // A bare stage is enough here, because TypedWords needs only a text and an arrow.
  Stage stage;
  RichText& text = stage.root().make<RichText>("Light the lamp, then wait for the curtain");
  Node& arrow = stage.root().make<Node>();
  TypedWords words;
  // The writing begins inside an action and so during the first step. That is why the first count
  // is 0, and each later step adds one letter.
  text.run(call([&] { words.write(text, arrow); }));
  std::vector<int> seen;
  for (int i = 0; i < 3; ++i) stage.step(1 / 30.0f), seen.push_back(text.visibleCharacters());
  EXPECT_EQ(seen, (std::vector<int>{0, 1, 2}));
  EXPECT_FALSE(arrow.visible()) << "a tap wouldn't go on yet";
}

/// A tap completes the text, or goes on when it is already complete.
TEST(Stories, CompleteATextOrGoOnWithATapAtAnyMoment) {
  // Tries the tap after 0 to 59 frames. The text has 14 characters, so this covers the time before
  // the first letter, each moment of the writing and the time after the last letter.
  for (int frames = 0; frames < 60; ++frames) {
    Stage stage;
    Node& arrow = stage.root().make<Node>();
    TypedWords words;
    int told = 0;
    words.write(stage.root().make<RichText>("Light the lamp"), arrow, [&told] { ++told; });
    for (int i = 0; i < frames; ++i) stage.step(1 / 30.0f);
    // The arrow is shown once the text is complete, so it tells which of its two meanings the tap
    // will have.
    const bool goesOn = arrow.visible();
    int ends = 0;
    EXPECT_TRUE(words.tap([&ends] { ++ends; })) << frames;
    // As a number, goesOn is 1 or 0: the callback runs once if the text was complete, and not at
    // all if the tap only completed it.
    EXPECT_EQ(ends, goesOn) << frames;
    // The tap turns the arrow around. It appears when the text is completed, and goes away when
    // the story goes on.
    EXPECT_NE(arrow.visible(), goesOn) << frames;
    // The end of the writing is told exactly once, whether the last letter came by itself or
    // through the tap.
    EXPECT_EQ(told, 1) << frames;
  }
}

TEST(Stories, GoOnWithTheBackKeyWhereTheyCannotBeSkipped) {
  // A new client for each key, so that each starts with the same unread story.
  for (const Key key : {Key::Back, Key::Enter, Key::Space}) {
    TestClient client;
    client.open("homeView").run(1).client().get<StoryDirector>().getStoryAgent().play({"morvi_new_1"});
    // Five seconds let the text appear completely, so that a single key press closes it.
    client.run(5);
    EXPECT_TRUE(client.shows(testStrings().get("morvi_new_1")));
    client.client().stage().key(key);
    client.run(1);
    // The story has ended and the view beneath it is in front again. Back must not act on that
    // view as well.
    EXPECT_FALSE(client.shows("story"));
    EXPECT_EQ(client.viewName(), "homeView");
  }
}

/// A quick tap was meant for the battle or for an earlier text.
TEST(Stories, IgnoreATapRightAfterTheirBeginning) {
  TestClient client;
  client.client().get<StoryDirector>().getStoryAgent().play({"ch1_3a_V3"});
  // Waits for the first moment at which the speech is shown, so that the tap comes as early as it
  // can.
  client.hand().waitFor([&client] { return client.shows("speech"); }, "speech");
  tap(client);
  client.run(0.7);
  // Had the first tap counted, the text would be complete and the arrow visible. The second tap,
  // 0.7 seconds later, does count.
  EXPECT_FALSE(client.shows("speech.next_img"));
  tap(client);
  client.run(0.7);
  EXPECT_TRUE(client.shows("speech.next_img"));
  EXPECT_TRUE(client.shows(testStrings().get("ch1_3a_1")));
}

/// The log notes line by line how far new players read.
TEST(Stories, LogHowFarTheyWereRead) {
  using Points = std::vector<std::string>;
  // Plays the story once with a key, or with taps if there is none, and returns the points that
  // were logged on the way.
  const auto read = [](std::optional<Key> key) {
    TestClient client;
    Points points;
    // The sink keeps a reference to points, so it must be taken away before this function returns.
    Log::setSink([&points](LogLevel, std::string_view category, std::string_view line) {
      constexpr std::string_view kPoint = R"("point":")";
      const std::size_t at = line.find(kPoint);
      if (category == "statistics" && at != std::string_view::npos)
        points.emplace_back(line.substr(at + kPoint.size(), line.find('"', at + kPoint.size()) - at - kPoint.size()));
    });
    int ends = 0;
    client.client().get<StoryDirector>().getStoryAgent().play({"ch1_3a_V3"}, [&ends](StoryContext*) { ++ends; });
    for (int taps = 0; taps < 100 && ends == 0; ++taps) {
      client.run(0.2);
      // The key is pressed only while a speech is shown. Between the speeches a tap is used
      // instead, also when a key is given.
      key&& client.shows("speech") ? client.client().stage().key(*key) : tap(client);
    }
    Log::setSink({});
    return points;
  };
  // Taps, Enter and Space must leave the same trail: the start, the three lines and the finish.
  for (const std::optional<Key> key : {std::optional<Key>(), {Key::Enter}, {Key::Space}})
    EXPECT_EQ(read(key),
              (Points{"guide_1_3_battle_begin_story_start", "story_dialog_speak_1_3_1", "story_dialog_speak_1_3_2",
                      "story_dialog_speak_1_3_3", "guide_1_3_battle_begin_story_finish"}));
  // Back leaves the story at its first line, so a skip is noted instead of the other lines and the
  // finish.
  EXPECT_EQ(read(Key::Back),
            (Points{"guide_1_3_battle_begin_story_start", "story_dialog_speak_1_3_1", "story_skip_1_3_start"}));
}

/// The large portrait of a speaker must not have his small figure behind it.
TEST(Stories, HideAFigureBehindItsOwnPortrait) {
  TestClient client;
  client.client().get<StoryDirector>().getStoryAgent().play({"ch1_4b_V3"});
  client.run(3);
  // The cast to a reference throws if the node is no RootNode, and so ends the test at once.
  auto& scene = dynamic_cast<RootNode&>(*client.client().stage().root().find("story"));
  // Reads the opacity of the figure inside the node, because that is what gets hidden and not the
  // node itself.
  const auto puppet = [&scene](const char* id) {
    return dynamic_cast<const FaceOwner&>(*scene.getChildById(id)).figure().opacity();
  };
  // Here H028 is the portrait, and H028_anim is the figure of the same hero on the stage.
  ASSERT_TRUE(scene.getChildById("H028"));
  EXPECT_EQ(puppet("H028_anim"), 0);
  // The figure of a hero without a portrait stays fully visible.
  EXPECT_EQ(puppet("H001_anim"), 255);
  // The number of taps isn't fixed, because it depends on the texts before the portrait leaves.
  // Nine are the limit.
  for (int taps = 0; taps < 9 && puppet("H028_anim") < 255; ++taps) tap(client), client.run(0.4);
  EXPECT_EQ(puppet("H028_anim"), 255) << "alone on the stage again";
}

/// The clip of the duel is beside the text about it, and runs as long as the text is shown.
TEST(Stories, ShowTheDuelAsLongAsItsText) {
  TestClient client;
  client.client().get<StoryDirector>().getStoryAgent().play({"ch1_4b_V3"});
  const std::string told = testStrings().get("ch1_4b_7");
  // Taps its way to the text about the duel and stops there. The limit of 100 keeps a missing text
  // from holding up the test.
  for (int taps = 0; taps < 100 && !client.shows(told); ++taps) tap(client), client.run(0.4);
  ASSERT_TRUE(client.shows(told));
  // Twenty seconds without a tap, to see that neither the text nor the clip ends by itself.
  client.run(20);
  EXPECT_TRUE(client.shows(told));
  auto& scene = dynamic_cast<RootNode&>(*client.client().stage().root().find("story"));
  // The visible board is two levels below the aside, so its own rectangle is used and not that of
  // the whole node.
  const Rect board = scene.getChildById("aside")->children().front()->children().front()->worldBounds();
  // Both fighters must stand at or above the upper edge of the board, or the text would cover
  // them.
  for (const char* fighter : {"tarvik", "tolvek"})
    EXPECT_GE(scene.getChildById("anim1")->child(fighter).toWorld({}).y, board.top()) << fighter << " stands behind it";
  // The clip is expected as the first child. Another order of the children would make this cast
  // throw.
  const auto& duel = dynamic_cast<const Clip&>(*scene.getChildById("anim1")->children().front());
  EXPECT_TRUE(duel.playing());
}

/// Stories are skipped at any moment, with the button or the Back key, while the player taps wildly. Each must end
/// exactly once and leave nothing on the screen, so that the next one can begin.
TEST(Stories, EndOnceWhenSkipped) {
  TestClient client;
  client.step();
  Stage& stage = client.client().stage();
  int number = 0;
  for (const auto& [name, script] : notEmpty(client.client().get<StoryLibrary>().all())) {
    const ScriptNames used(*script);
    // Stories that wait for a signal or a target are left out before number is raised, so they
    // take none of the moments below.
    if (!used.signals.empty() || !used.targets.empty())
      // Tutorials wait for certain views, and have a skip button of their own.
      continue;
    int ends = 0;
    // Spreads the moment of the skip over the stories: 7, 14 and so on up to 154 frames, then 0
    // and from 7 again. With 23 different values, the skip meets fades, texts and movements alike.
    const int skippedAfter = 7 * (++number % 23);
    client.client().get<StoryDirector>().getStoryAgent().play({name}, [&](StoryContext*) { ++ends; });
    for (int frame = 0; frame < 30 * 240 && ends == 0; ++frame) {
      client.step();
      // The taps go on after the skip has begun, since a tap in the same frame as the key must not
      // end the story a second time.
      if (frame % 3 == 0) tap(client);
      answer(client);
      if (frame < skippedAfter) continue;
      // The key is pressed again in each frame until the story has ended, because it may not count
      // at every moment.
      stage.key(Key::Back);
    }
    // Gives the scene time to go away, and a wrong second end time to show itself.
    client.run(1);
    EXPECT_EQ(ends, 1) << name << " skipped after " << skippedAfter << " frames";
    EXPECT_FALSE(client.client().get<StoryDirector>().getStoryAgent().isRunning()) << name;
    EXPECT_FALSE(client.shows("story")) << name << " stays on the screen";
  }
}

TEST(Stories, RefuseUnknownStepsNodesAndArguments) {
  // Each case is a small file with one mistake, and a part of the message that must name it.
  const struct {
    const char* json;
    const char* fault;
  } kCases[] = {
      {R"({"a": {"play": [{"open": 0.3, "close": 1}]}})", "unknown member \"close\""},
      {R"({"a": {"play": [{"run": "rm"}]}})", "unknown step"},
      {R"({"a": {"play": [{"act": "dialogue.fly"}]}})", "can't \"fly\""},
      {R"({"a": {"play": [{"act": "ghost.show"}]}})", "there is no \"ghost\""},
      {R"({"a": {"play": [{"act": "curtain.fadeIn", "duratio": 1}]}})", "unknown member \"duratio\""},
      {R"({"a": {"play": [{"act": "curtain.fadeIn", "decorate": {"type": "wobble"}}]}})", "decoration \"wobble\""},
      {R"({"a": {"play": [{"act": "curtain.fadeIn", "decorate": {"type": "repeat"}}]}})", "needs how often"},
      {R"({"a": {"play": [{"sleep": 1e300}]}})", "must be a number"},
      {R"({"../a": {"play": [{"sleep": 1}]}})", "not a name"},
      {R"({"a": {"play": [{"branch": [{"if": {"isRich": 1}, "do": []}]}]}})", "unknown check"},
      {R"({"a": {"nodes": [{"Container": "g", "children": [{"Ghost": "h"}]}], "play": []}})", "unknown kind"},
      {R"({"a": {"nodes": [{"Container": "guider"}], "play": [{"click": "home"}]}})", "is a GuideCue"},
      {R"({"a": {"place": "court"}})", "plays nothing"},
      {R"(["a"])", "must be an object"},
      {"{", ""},
  };
  // A mistake must leave no story behind, and the message begins with the name of the file, so
  // that authors find the place.
  for (const auto& each : kCases) {
    std::vector<std::string> faults;
    EXPECT_TRUE(readStories(each.json, "x.json", faults).empty()) << each.json;
    ASSERT_FALSE(faults.empty()) << each.json;
    EXPECT_NE(faults.front().find(each.fault), std::string::npos) << faults.front();
    EXPECT_TRUE(faults.front().starts_with("x.json"));
  }
  // Stories may be neither too deeply nested nor too long.
  std::string deep, many = R"({"a": {"play": [)";
  for (int i = 0; i < 100; ++i) deep += "[";
  std::vector<std::string> faults;
  EXPECT_TRUE(readStories(R"({"a": {"play": )" + deep, "x.json", faults).empty());
  // With the last step below, this story has 5001 steps.
  for (int i = 0; i < 5000; ++i) many += R"({"sleep": 0},)";
  EXPECT_TRUE(readStories(many + R"({"sleep": 0}]}})", "x.json", faults).empty());
  // The list is shared by both calls, and each adds one message.
  EXPECT_EQ(faults.size(), 2u);
}

/// Starts a story that waits for a tap, so that the test can act in its scene.
RootNode& waitingScene(TestClient& client) {
  // The reference that is returned belongs to the client, and is good as long as the story stays
  // on the screen. Callers must keep the client alive beside it.
  client.client().get<StoryDirector>().getStoryAgent().play({"IlvanaQ_1"});
  client.run(2);
  return dynamic_cast<RootNode&>(*client.client().stage().root().find("story"));
}

TEST(Stories, EaseAndRepeatMovements) {
  TestClient client;
  StageNode& node = *waitingScene(client).getChildById("bz1");
  const struct {
    const char* type;
    // Arguments of the decoration: none for the easing, the number of rounds for the repetition.
    Value args;
    // The distance after half a second and at the end.
    float half, whole;
  } kCases[] = {{"inQuad", Value::list(), 25, 100}, {"repeat", Value::list({3}), 50, 300}};
  for (const auto& each : kCases) {
    // The node stays where the last case left it, so distances are measured from the place at
    // which each case begins.
    const float from = node.position().x;
    int ends = 0;
    const Value decorate = Value::map({{"type", each.type}, {"args", each.args}});
    node.getActionDefinition("moveBy")->start(
        node, Value::map({{"duration", 1}, {"deltaPosition", Value::list({100, 0})}, {"decorate", decorate}}),
        [&ends] { ++ends; });
    client.run(0.5);
    // The tolerance of 8 allows for a few frames of difference. At the end there is nearly none,
    // since a movement must arrive exactly.
    EXPECT_NEAR(node.position().x - from, each.half, 8) << each.type;
    EXPECT_EQ(ends, 0);
    // Long enough for the rest of three rounds. A callback after each round would count 3 here.
    client.run(3);
    EXPECT_NEAR(node.position().x - from, each.whole, 0.1) << each.type;
    EXPECT_EQ(ends, 1) << "once, after the last round";
  }
}

/// Scripts can play a part of a movement, by its frames. If the movement is too short, its last frames are played.
TEST(Stories, PlayPartsOfMovements) {
  TestClient client;
  StageNode& node = *waitingScene(client).addChild("RoleModel", "H006_anim", Value::map({{"modelId", "H006"}}));
  // The node only holds the figure. The time of the movement must be read from the figure itself.
  const Figure& figure = dynamic_cast<const FaceOwner&>(node).figure();
  const struct {
    const char* name;
    // The first and last frame that the script names, and the frame with which the movement really begins
    float from, to, begins;
  } kCases[] = {{"win", 25, 32, 25}, {"win", 32, 40, 32}, {"skill1", 31, 35, 30 * figure.duration("skill1") - 4}};
  for (const auto& each : kCases) {
    int ends = 0;
    node.getActionDefinition("playWithFrame")
        ->start(node, Value::map({{"name", each.name}, {"frames", Value::list({each.from, each.to})}}),
                [&ends] { ++ends; });
    // Checked before any time passes, so this is the frame at which the movement was started.
    // Times 30 turns seconds into frames, and one frame of difference is accepted.
    EXPECT_NEAR(30 * figure.elapsed(), each.begins, 1.1) << each.name << " from " << each.from;
    // The longest part has 8 frames, about 0.27 seconds, so half a second is enough for all.
    client.run(0.5);
    EXPECT_EQ(ends, 1) << each.name;
  }
}

TEST(Stories, MoveAGroupTogether) {
  std::vector<std::string> faults;
  // The script is only read and not played. Its nodes are put into the scene of another story
  // below.
  const auto scripts = readStories(
      R"({"a": {"nodes": [{"Container": "crowd", "children": [{"RoleModel": "one", "modelId": "H006"}]}], "play": []}})",
      "x.json", faults);
  ASSERT_EQ(scripts.size(), 1u) << faults.front();
  TestClient client;
  RootNode& scene = waitingScene(client);
  // The container must come before its member, because addChild gets the group by its name.
  for (const StoryScript::Node& node : scripts.at("a")->nodes)
    scene.addChild(node.type, node.id, node.config, node.group);
  StageNode &crowd = *scene.getChildById("crowd"), &one = *scene.getChildById("one");
  const float before = one.toWorld({}).x;
  crowd.setPosition(crowd.position() + Vec2{50, 0});
  // A new order in depth must not move the member out of its group or to another place.
  one.setVolatileProps({.zorder = 7});
  EXPECT_FLOAT_EQ(one.toWorld({}).x, before + 50);
  // Removing the group also removes its members from the lookup by id.
  scene.removeChild(crowd);
  EXPECT_EQ(scene.getChildById("one"), nullptr);
}

/// The data of an event goes to the action that waits for it. Touches are events, too.
TEST(Stories, RunActionsOnEvents) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  StageNode& bell = *scene.addChild("RoleModel", "bell", Value::map({{"modelId", "H006"}}));
  // The first ring carries an opacity of 0.4, which is 102 of 255. The second one carries a text
  // instead of properties and must change nothing.
  const auto steps =
      makeStep(Value::list({Value::map({{"addEventListener", "rings"}, {"target", "bell"}, {"listener", "updateNode"}}),
                            Value::map({{"dispatchEvent", "rings"}, {"data", Value::map({{"opacity", 0.4}})}}),
                            Value::map({{"dispatchEvent", "rings"}, {"data", "loud"}})}));
  steps->run(scene.context(), {});
  EXPECT_FLOAT_EQ(bell.opacity(), 102);

  int ends = 0;
  // A blocked listener holds up the story until its event comes. The target is missing on purpose:
  // the step must still end, or the story would hang.
  const auto blocked = makeStep(
      Value::map({{"addEventListener", "rings"}, {"target", "ghost"}, {"listener", "show"}, {"blocked", true}}));
  blocked->run(scene.context(), [&ends](BaseBehaviorNode&, BehaviorResult) { ++ends; });
  EXPECT_EQ(ends, 0);
  scene.context().getDirector().dispatch("rings");
  EXPECT_EQ(ends, 1) << "the node doesn't exist";

  // The dialogue would take the touches, so it is hidden before the nodes are tried.
  scene.getChildById("dialogue")->hide();
  scene.setPlace("court");
  for (const char* kind : {"RoleModel", "ColorBackGround"}) {
    int rings = 0;
    // The event sent at the end of a touch has the name of the kind of node, so each round listens
    // for an event of its own.
    const Value config =
        Value::map({{"position", Value::list({0.5, 0.3})}, {"touchEvents", Value::map({{"ended", kind}})}});
    scene.addChild(kind, kind, config)->show();
    const Connection heard = scene.context().getDirector().addEventListener(kind, [&rings](const Value&) { ++rings; });
    // A canceled touch isn't a tap, so the event must not be sent.
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Canceled})
      client.client().stage().touch({.id = 7, .phase = phase, .at = {568, 320}});
    EXPECT_EQ(rings, 0) << kind;
    tap(client);
    EXPECT_EQ(rings, 1) << kind;
  }
}

/// A step must end when its node is removed meanwhile, alone or with its group.
TEST(Stories, GoOnWhenAMovingNodeIsRemoved) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  scene.addChild("Container", "crowd", Value::map());
  // The moving node is removed here together with its group, which it can't notice from its own
  // parent alone.
  scene.addChild("RoleModel", "one", Value::map({{"modelId", "H006"}}), "crowd");
  int ends = 0;
  // The movement would take a second, but the group goes after 0.2 seconds.
  const auto way =
      makeStep(Value::map({{"act", "one.moveBy"}, {"duration", 1}, {"deltaPosition", Value::list({9, 0})}}));
  way->run(scene.context(), [&ends](BaseBehaviorNode&, BehaviorResult) { ++ends; });
  client.run(0.2);
  scene.removeChild(*scene.getChildById("crowd"));
  // The step ends at once, inside the removal. The later check makes sure that the end of the
  // planned time doesn't report it again.
  EXPECT_EQ(ends, 1);
  client.run(2);
  EXPECT_EQ(ends, 1);
}

/// The result of the Cup stays until a tap or a key press. Scripts may show another hero than the one on the card.
TEST(Stories, ShowTheResultOfTheCupUntilATap) {
  for (const std::optional<Key> key : {std::optional<Key>(), {Key::Enter}, {Key::Space}}) {
    TestClient client;
    RootNode& scene = waitingScene(client);
    scene.getChildById("dialogue")->hide();
    StageNode& cup = *scene.getChildById("finalEightAnim");
    int ends = 0;
    // Replaces the second hero of the card and moves him a little.
    const Value hero = Value::map({{"id", "Model_H028"}, {"x", 20}});
    cup.getActionDefinition("play")->start(
        cup, Value::map({{"teamName", "story_name_26"}, {"weedOutNums", 9}, {"hero2", hero}}), [&ends] { ++ends; });
    std::vector<std::string> heroes;
    // The figures are taken in the order of the children, among which there are nodes of other
    // kinds, too.
    for (const auto& shown : cup.children().front()->children())
      if (const auto* figure = dynamic_cast<const Figure*>(shown.get())) heroes.push_back(figure->id());
    // Only the second of the three is the one from the script. The others come from the card.
    EXPECT_EQ(heroes, (std::vector<std::string>{"H005", "H028", "H006"}));
    // Half a minute without input must not close the result.
    client.run(30);
    EXPECT_EQ(ends, 0);
    key ? client.client().stage().key(*key) : tap(client);
    EXPECT_EQ(ends, 1);
  }
}

TEST(Stories, WaitUntilTheScreenStopsShaking) {
  TestClient client;
  int ends = 0;
  const auto shake = makeStep(Value::map({{"rockScreen", true}}));
  // The callback belongs to the step and not to the shaking, so it shows when the story would go
  // on: after more than 0.3 and at most about 0.6 seconds.
  shake->run(waitingScene(client).context(), [&ends](BaseBehaviorNode&, BehaviorResult) { ++ends; });
  client.run(0.3);
  EXPECT_EQ(ends, 0);
  client.run(0.3);
  EXPECT_EQ(ends, 1);
}

/// A story can lead to a view from a battle or from a view with a scene of its own. Names that are no full-screen view
/// lead home.
TEST(Stories, OpenTheViewThatCheckGuideViewNames) {
  TestClient client;
  // A context without a scene is enough, because the step works on the client and not on a story's
  // nodes.
  StoryContext run(client.client(), client.client().get<StoryDirector>().getGuideAgent());
  // The first name is wanted, the second must open. The alert is no full-screen view and moon is
  // no view at all, so both lead home.
  for (const auto& [wanted, comes] :
       {std::pair{"bagView", "bagView"}, {"alertView", "homeView"}, {"moon", "homeView"}}) {
    client.client().switchScene("campWarScene");
    client.run(2);
    // Makes sure that the start is really outside the usual views. Otherwise a step that did
    // nothing could pass.
    ASSERT_EQ(client.client().scene().getViewName(), "campWarScene");
    makeStep(Value::map({{"checkGuideView", wanted}}))->run(run, {});
    client.run(2);
    EXPECT_EQ(client.viewName(), comes) << wanted;
  }
}

/// A figure is hidden behind the portrait that has its hero's id. A figure that has this id itself must not be hidden.
TEST(Stories, ShowAFigureThatIsNamedLikeItsHero) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  // Both nodes show the same hero. The first has the id that a portrait would have, but is a
  // figure itself.
  for (const char* id : {"H006", "H006_anim"}) scene.addChild("RoleModel", id, Value::map({{"modelId", "H006"}}));
  client.run(0.1);
  for (const char* id : {"H006", "H006_anim"})
    EXPECT_EQ(dynamic_cast<const FaceOwner&>(*scene.getChildById(id)).figure().opacity(), 255) << id;
}

TEST(Stories, EndATextStepWithoutText) {
  TestClient client;
  StageNode& caption = *waitingScene(client).getChildById("bz1");
  int ends = 0;
  // The script gives no content, so there is nothing that a tap could close. The step must end
  // inside start, or the story would wait for good.
  caption.getActionDefinition("typeOut")->start(caption, Value::map(), [&ends] { ++ends; });
  EXPECT_EQ(ends, 1);
}

/// Taps that come while a text still appears, or with its last letter, must not close the text. A tap half a second
/// later closes it.
TEST(Stories, IgnoreABurstOfTapsWhenATextIsComplete) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  // Some actions take a list of keys and some a single one, so the cases use either the list or
  // its first entry.
  const Value words = Value::list({"ch1_1a_4"});
  const struct {
    const char *node, *action;
    Value args;
    // Seconds for each character
    double seconds;
  } kCases[] = {
      // The first case ends the step for which the scene waits.
      {"dialogue", "speak", Value::map({{"content", words}}), 0.03},
      {"simpleDialogue", "speak", Value::map({{"content", words.at(0)}}), 0.03},
      {"battleDialogue", "speak", Value::map({{"content", words.at(0)}, {"modelId", "H002"}}), 0.03},
      {"aside", "play", Value::map({{"texts", words}}), 0.04},
      {"bz1", "typeOut", Value::map({{"content", words.at(0)}, {"interval", 0.03}}), 0.03},
      {"phoneDialogue", "speak",
       Value::map({{"modelId", "H002"}, {"content", Value::list({Value::map({{"text", words.at(0)}})})}}), 0.03},
  };
  // The length of the text times the seconds for a character gives the time of writing.
  const double letters = static_cast<double>(testStrings().get("ch1_1a_4").size());
  // Each node is tried twice: with a text that a tap completes, and with one that is written to
  // its end.
  for (const auto& each : kCases)
    for (const bool completed : {true, false}) {
      SCOPED_TRACE(std::string(each.node) + (completed ? ", completed by a tap" : ", written to its end"));
      StageNode& node = *scene.getChildById(each.node);
      node.show();
      int ends = 0;
      node.getActionDefinition(each.action)->start(node, each.args, [&ends] { ++ends; });
      // Stops early in the text for the first way, and 0.1 seconds before the last letter for the
      // second. A text of 50 letters at 0.03 seconds takes 1.5, so the wait is 1.4.
      client.run(completed ? 0.3 : each.seconds * letters - 0.1);
      if (completed) tap(client);
      // After a completing tap, four more follow 0.2 seconds apart. In the other way there is one
      // touch that begins before the last letter and ends after it.
      for (int taps = 0; taps < (completed ? 4 : 1); ++taps) {
        // The taps may come from two fingers.
        const Vec2 at{taps % 2 == 0 ? 568.0f : 868.0f, 320};
        client.client().stage().touch({.id = 7, .phase = Touch::Phase::Began, .at = at});
        client.run(0.2);
        client.client().stage().touch({.id = 7, .phase = Touch::Phase::Ended, .at = at});
      }
      EXPECT_EQ(ends, 0);
      // The quiet time after which a tap counts again.
      client.run(0.5);
      EXPECT_EQ(ends, 0) << "the text stays without a tap";
      tap(client);
      EXPECT_EQ(ends, 1) << "the next tap closes it";
      // The node is hidden so that it takes no touches from the next case.
      node.hide();
    }
}

/// Texts in a battle go on by themselves after some seconds. Once the player has tapped, they wait for taps.
TEST(Stories, WaitForTapsOnceThePlayerHasTappedInABattle) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  // Sets the waiting time to 3 seconds, so the checks below don't depend on the usual value.
  scene.context().setVar(BattleDialogueNode::kLineSeconds, 3);
  StageNode& talk = *scene.getChildById("battleDialogue");
  int ends = 0;
  const auto speak = [&] {
    talk.getActionDefinition("speak")->start(talk, Value::map({{"content", "ch2_4b_1"}, {"modelId", "H002"}}),
                                             [&ends] { ++ends; });
  };
  // The waiting time begins when the text is written, so the time of writing must be added to it.
  const double writing = 0.03 * static_cast<double>(testStrings().get("ch2_4b_1").size());
  speak();
  // Half a second before the time is over. The next second passes the limit, and the step ends by
  // itself.
  client.run(writing + 2.5);
  EXPECT_EQ(ends, 0);
  client.run(1);
  EXPECT_EQ(ends, 1);
  speak();
  client.run(0.5);
  // This tap only completes the text. It also shows that somebody is there, so even 20 seconds
  // don't end the step, and the count stays at 1 from the first text.
  tap(client);
  client.run(20);
  EXPECT_EQ(ends, 1);
}

/// The name must change with the speaker, also when both speak from the same side.
TEST(Stories, ShowTheNameOfEachSpeaker) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  const auto act = [&scene](const char* id, const char* action, const Value& args) {
    StageNode& node = *scene.getChildById(id);
    node.show();
    node.getActionDefinition(action)->start(node, args, [] {});
  };
  // The model stays the same, so the name can't be taken from it and must come from the step.
  for (const char* name : {"H002_Name", "story_name_3"}) {
    act("battleDialogue", "speak", Value::map({{"content", "ch1_1a_4"}, {"modelId", "H002"}, {"name", name}}));
    EXPECT_EQ(scene.getChildById("battleDialogue")->child<Label>("left.name").text(), testStrings().get(name));
  }
  act("battleDialogue", "hide", {});
  client.run(0.5);

  Value lines = Value::list();
  // Two lines by two heroes. The name of the step belongs to H002, so the second line must fall
  // back to the name of its own hero.
  for (const char* hero : {"H002", "H003"}) lines.push(Value::map({{"modelId", hero}, {"text", "ch1_1a_4"}}));
  act("phoneDialogue", "speak", Value::map({{"modelId", "H002"}, {"name", "story_name_3"}, {"content", lines}}));
  const auto& name = scene.getChildById("phoneDialogue")->child<Label>("left_name");
  EXPECT_EQ(name.text(), testStrings().get("story_name_3"));
  // Time enough for the first line to be written, so that the tap goes on to the second one.
  client.run(10);
  tap(client);
  EXPECT_EQ(name.text(), testStrings().get("H003_Name"));
}

TEST(Stories, KeepTheMiddleOfTheScreenWhenTheCameraZooms) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  StageNode& camera = *scene.getChildById("camera");
  const auto act = [&](const char* action, const Value& args) {
    camera.getActionDefinition(action)->start(camera, args, [] {});
    client.run(0.2);
    // Tells which place of the scenery is in the middle of the screen. It is asked only after the
    // movement is over.
    return scene.getStageRenderNode().fromWorld(scene.toWorld({scene.size().width / 2, scene.size().height / 2})).x;
  };
  act("scaleTo", Value::map({{"scale", 2}}));
  // The camera leaves the middle of the scenery first, because there a zoom around a wrong point
  // wouldn't show.
  const float shown = act("moveBy", Value::map({{"deltaPosition", Value::list({200, 0})}}));
  // The place in the middle must be the same at twice the zoom, within half a unit.
  EXPECT_NEAR(act("scaleTo", Value::map({{"scale", 4}, {"duration", 0.1}})), shown, 0.5);
}

TEST(Stories, LetTheCameraFollowANodeOrMoveAway) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  StageNode &camera = *scene.getChildById("camera"), &hero = *scene.addChild("RoleModel", "hero", Value::map());
  const Vec2 middle{scene.size().width / 2, scene.size().height / 2};
  const auto act = [&](const char* action, const Value& args) {
    camera.getActionDefinition(action)->start(camera, args, [] {});
    client.run(0.2);
  };
  // The distance of the hero from the middle of the screen, positive to the right. It includes the
  // zoom and the movement of the camera.
  const auto offMiddle = [&] { return scene.fromWorld(hero.toWorld({})).x - middle.x; };
  hero.setPosition(middle + Vec2{50, 0});
  // At twice the size, a movement that forgot the zoom would miss by a factor of two.
  act("scaleTo", Value::map({{"scale", 2}}));
  act("movingshot", Value::map({{"focus", "hero"}}));
  EXPECT_NEAR(offMiddle(), 0, 0.5);
  // Moving the camera 100 to the right moves the hero 100 to the left on the screen, also at this
  // zoom.
  act("moveBy", Value::map({{"deltaPosition", Value::list({100, 0})}}));
  EXPECT_NEAR(offMiddle(), -100, 0.5) << "the camera follows only when the hero moves";
  hero.setPosition(middle);
  client.run(0.1);
  EXPECT_NEAR(offMiddle(), 0, 0.5);
  act("moveBy", Value::map({{"deltaPosition", Value::list({20, 0})}}));
  EXPECT_NEAR(offMiddle(), -20, 0.5) << "the movement begins where the camera is now";
  // The range is 60 wider than the scene, which leaves 30 on each side. The wanted 5000 is cut to
  // that, so the hero ends up at -30.
  act("moveTo", Value::map({{"position", Value::list({5000, 0})}, {"range", Value::list({middle.x * 2 + 60, 640})}}));
  EXPECT_NEAR(offMiddle(), -30, 0.5) << "the range ends here";
}

TEST(Stories, ShowNoOldTextWhenAPuppetEnters) {
  TestClient client;
  StageNode& dialogue = *waitingScene(client).getChildById("dialogue");
  ASSERT_TRUE(client.shows("speech"));
  const auto act = [&dialogue](const char* action, const Value& args) {
    dialogue.getActionDefinition(action)->start(dialogue, args, [] {});
  };
  act("hide", Value::map());
  // Only the portrait enters. The bubble still holds the last text, and must stay hidden until
  // somebody speaks.
  act("addPortrait", Value::map({{"id", "H003"}, {"modelId", "H003"}}));
  EXPECT_FALSE(client.shows("speech"));
  act("speak", Value::map({{"content", Value::list({"ch1_1a_4"})}}));
  EXPECT_TRUE(client.shows("speech"));
}

TEST(Stories, PlayTheLetterSoundOnlyWhileATextAppears) {
  // The player stands before the client that uses it, so it is destroyed after the client. It
  // counts playbacks without a device.
  SoundPlayer player(SoundPlayer::Device::None);
  TestClient client({}, {.sound = &player});
  RootNode& scene = waitingScene(client);
  // Starts one sound before and one after the given time and compares their numbers. If the first
  // is 10 and the second 16, five others came between: 16 - 10 - 1.
  const auto soundsIn = [&](double seconds) {
    // start() returns the number of the playback, so the difference tells how many sounds came between.
    const int before = player.start(SoundPlayer::Kind::Effect, "peg");
    client.run(seconds);
    return player.start(SoundPlayer::Kind::Effect, "peg") - before - 1;
  };
  StageNode& dialogue = *scene.getChildById("dialogue");
  const auto speak = [&] {
    dialogue.getActionDefinition("speak")->start(dialogue, Value::map({{"content", Value::list({"ch1_1a_4"})}}), [] {});
  };
  // Shouts in a battle are heard, too.
  StageNode& shouts = *scene.getChildById("battleDialogue");
  shouts.getActionDefinition("speak")->start(shouts, Value::map({{"content", "ch1_1a_4"}}), [] {});
  EXPECT_EQ(soundsIn(0.5), 5);
  // Ten seconds are enough for the whole text, so any later sound would be one too many.
  client.run(10);
  EXPECT_EQ(soundsIn(1), 0) << "shouted";
  // The shout is hidden before the dialogue speaks, so that only one of them can make sounds.
  shouts.setVisible(false);
  speak();
  EXPECT_EQ(soundsIn(0.5), 5);
  tap(client);
  EXPECT_EQ(soundsIn(1), 0) << "tapped whole";
  speak();
  client.run(10);
  EXPECT_EQ(soundsIn(1), 0) << "written";
  speak();
  // Switched off after the text has begun, so the setting must also work on a text that is being
  // written.
  client.client().get<Audio>().setOff(AudioType::Effect, true);
  EXPECT_EQ(soundsIn(0.5), 0) << "switched off";
  client.client().get<Audio>().setOff(AudioType::Effect, false);
  speak();
  // The story is stopped in the middle of a text, and the sound must stop with it.
  client.client().get<StoryDirector>().getStoryAgent().stop();
  EXPECT_EQ(soundsIn(1), 0) << "skipped";
}

/// A flash may cover what is behind the text, but the text must stay readable.
TEST(Stories, CanFlashBehindTheText) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  StageNode& mask = *scene.getChildById("mask");
  const StageNode& words = *scene.getChildById("dialogue");
  // By default the mask lies in front of the dialogue, and a flash would cover the text.
  EXPECT_GT(mask.z(), words.z());
  mask.getActionDefinition("updateNode")->start(mask, Value::map({{"zorder", 2}}), [] {});
  EXPECT_LT(mask.z(), words.z());
  mask.getActionDefinition("show")->start(mask, Value::map({{"opacity", 0.5}}), [] {});
  // The corner is far from any text or puppet. The mask takes touches while it is shown, even
  // behind the dialogue, and must give them up once it is hidden.
  EXPECT_TRUE(mask.hits({1, 1})) << "it keeps all touches";
  mask.getActionDefinition("hide")->start(mask, {}, [] {});
  EXPECT_FALSE(mask.hits({1, 1}));
}

TEST(Stories, AnswersCanShowThePlayersHead) {
  TestClient client;
  RootNode& scene = waitingScene(client);
  const struct {
    const char* library;
    int optionNums;
    std::size_t shown;
  } kCases[] = {{"Option_Ilvana_Lib1_1", 0, 3}, {"Option_Getalin_Lib_1", 0, 4}, {"Option_Getalin_Lib_1", 3, 3}};
  // Counts the answers over all cases, because the variable with the answers keeps growing in the
  // same context.
  std::size_t given = 0;
  for (const auto& [library, optionNums, shown] : kCases) {
    StageNode& option = *scene.addChild("Option", library, Value::map({{"style", "portrait"}, {"zorder", 140}}));
    int ends = 0;
    option.getActionDefinition("speak")->start(option, Value::map({{"option", library}, {"optionNums", optionNums}}),
                                               [&ends] { ++ends; });
    client.run(1);
    const Node& answers = option.child("options");
    ASSERT_EQ(answers.children().size(), shown);
    for (const auto& answer : answers.children()) EXPECT_FALSE(answer->child("stick.head").children().empty());
    client.savePictureIfWanted(std::string(library) + ".png");
    client.tap("btn_option").run(1);
    EXPECT_EQ(ends, 1);
    const Value chosen = scene.context().getVar("curOptionId"), all = scene.context().getVar("option");
    // The chosen id must belong to the library that was asked, not to one of an earlier case.
    EXPECT_EQ(testConfig().getRecordById("Option", chosen.view())["Lib"].view(), library);
    // Raises the count first, so the newest answer is at given - 1 in the next check.
    ASSERT_EQ(all.size(), ++given);
    EXPECT_EQ(all.at(given - 1)["select"], chosen) << "the code that started the story reads this list";
  }
}

/// Quick taps that close the texts must not choose an answer that appears at the same place.
TEST(Stories, IgnoreQuickTapsWhenAnswersAppear) {
  TestClient client;
  client.client().get<StoryDirector>().getStoryAgent().play({"GeTalin_Q1"});
  const auto hurry = [&client](int taps) {
    for (int i = 0; i < taps; ++i) {
      // Three places at the height of the answers, so that at least one tap would meet an answer
      // wherever it stands.
      for (const float x : {330.0f, 568.0f, 800.0f}) tap(client, {x, 484});
      client.run(0.2);
    }
  };
  for (int taps = 0; taps < 100 && !client.shows("btn_option"); ++taps) hurry(1);
  ASSERT_TRUE(client.shows("btn_option"));
  // This round comes right after the answers appear, when the player still means the text.
  hurry(1);
  EXPECT_TRUE(client.shows("btn_option"));
  client.run(1);
  // A second after each key, so that a choice would have time to close the answers.
  for (const Key key : {Key::Enter, Key::Space, Key::Back}) client.client().stage().key(key), client.run(1);
  EXPECT_TRUE(client.shows("btn_option")) << "no key chooses";
  answer(client);
  client.run(1);
  EXPECT_FALSE(client.shows("btn_option"));
}

TEST(Stories, CallPlayersByTheirNames) {
  // The name contains a tag that a rich text would read as markup.
  TestClient client(newPlayer().with("player.nickname", "Ann <b>Thread"));
  client.client().get<StoryDirector>().getStoryAgent().play({"GeTalin_Q1"});
  for (int taps = 0; taps < 100 && !client.shows("btn_option"); ++taps) tap(client), client.run(0.2);
  const std::vector<std::string> shown = client.texts();
  const std::string greeting = "Good evening, Ann <b>Thread. I only want to look. What are you holding?";
  // The name must appear letter by letter as it was given, with the tag as plain text, and in one
  // text only.
  EXPECT_EQ(std::ranges::count(shown, greeting), 1);
}

/// New stories can be downloaded. Only stories are accepted, and only into their folder. If one is broken, the old ones
/// stay in use.
TEST(Stories, AreDownloaded) {
  TestOptions options;
  options.folder = testing::TempDir() + "/downloaded-stories";
  // Files left by an earlier run would already be used as stories, so the folder must begin empty.
  std::filesystem::remove_all(options.folder);
  // The index names five files. Two can be fetched, one of them with an unknown step; one is
  // missing; the last two have a path out of the folder and a wrong ending.
  const std::map<std::string, std::string> web{
      {"http://new/index",
       R"({"cdnRoot": "http://new", "updateList": ["a.json", "b/c.json", "lost.json", "../x.json", "y.sh"]})"},
      {"http://new/a.json", R"({"news": {"play": [{"remark": "H052"}]}, "Lisk_2": {"play": [{"remark": "H052"}]}})"},
      {"http://new/b/c.json", R"({"Lisk_7": {"play": [{"run": "rm"}]}})"}};
  // Other addresses get no answer from here. The table is held by reference and stands before the
  // client, so it outlives all requests.
  options.web = [&web](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (!request.url.starts_with("http://new")) return {};
    const auto found = web.find(request.url);
    return found == web.end() ? HttpAnswer{.status = 404} : HttpAnswer{.status = 200, .body = found->second};
  };
  TestClient client{newPlayer(), options};
  auto& library = client.client().get<StoryLibrary>();
  StoryAgent& agent = client.client().get<StoryDirector>().getStoryAgent();
  agent.play({"news", "Lisk_2"});
  EXPECT_TRUE(agent.isSaved("news")) << "a missing story counts as seen";
  EXPECT_EQ(agent.getCurrentScriptName(), "Lisk_2") << "the next story is played";
  // Another story is running, so this list has to wait until that one is skipped.
  agent.play({"Lisk_7"});
  agent.skipAll();
  EXPECT_EQ(agent.getCurrentScriptName(), "Lisk_7") << "the list that was waiting is played";
  agent.stop();
  auto& downloader = client.client().get<StoryDownloader>();
  int ends = 0;
  std::vector<std::string> failed;
  // The comma counts the call and keeps the files that failed in the latest one.
  const auto ended = [&](const std::vector<std::string>& files) { ++ends, failed = files; };
  downloader.setUrl("");
  downloader.run(ended);
  EXPECT_EQ(ends, 1) << "without an address it ends at once";
  downloader.setUrl("http://new/index");
  // The second call comes while the first is still running. Both callbacks must be called, which
  // makes three ends with the one before.
  downloader.run(ended);
  downloader.run(ended);
  client.run(1);
  EXPECT_EQ(ends, 3);
  // The order in which downloads fail isn't fixed, so the names are sorted before they are
  // compared.
  std::ranges::sort(failed);
  // The file with the unknown step isn't in this list, because its download succeeded. Its story
  // is refused later, when the library reads it.
  EXPECT_EQ(failed, (std::vector<std::string>{"../x.json", "lost.json", "y.sh"}));
  // The story exists now, so it no longer counts as seen and can be played.
  EXPECT_FALSE(agent.isSaved("news"));
  EXPECT_NE(library.find("news"), nullptr);
  EXPECT_TRUE(library.find("Lisk_2")->place.empty()) << "the new one counts";
  EXPECT_EQ(library.find("Lisk_7")->place, "Slums") << "the shipped one stays";

  // The downloads were made for an older version. After the refresh the shipped story with its
  // place is back.
  client.client().setAssetVersion(9);
  library.refresh();
  EXPECT_EQ(library.find("Lisk_2")->place, "tianqiao") << "a newer game brings newer stories";
}

}  // namespace
}  // namespace qel
