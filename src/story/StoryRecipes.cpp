/*
 * Turns the short recipes of story files into the plain steps that a script runs. expand() walks
 * through a step, looks up the name of its first member among the recipes, checks its arguments,
 * reads them into the recipe's struct and lets the matching writeOut() build the steps. The result
 * is expanded again, so recipes may contain or produce others. Faulty recipes leave nothing but a
 * message in the list of faults. Numbers in place of texts become keys made from the story's text
 * prefix.
 */
#include "story/StoryRecipes.h"

#include <functional>
#include <map>

#include "common/Json.h"
#include "story/Arguments.h"

namespace qel {

// "Model_H001" gives "H001"; a name without the prefix comes back unchanged.
std::string heroOfModel(std::string_view model) {
  constexpr std::string_view kPrefix = "Model_";
  return std::string(model.starts_with(kPrefix) ? model.substr(kPrefix.size()) : model);
}

namespace {

// --- the plain steps that recipes are made of

Value act(std::string_view actor, std::string_view action, const Value& args = {}) {
  // The target and the action are joined by a dot, and the arguments stand beside them:
  // act("curtain", "fadeOut", lasting(1)) gives {"act": "curtain.fadeOut", "duration": 1}.
  Value step = Value::map({{"act", std::string(actor) + "." + std::string(action)}});
  for (const auto& [name, value] : args.members()) step.set(name, value);
  return step;
}
// A single step needs no wrapping and is returned as it is.
Value together(Value steps) { return steps.size() == 1 ? steps.at(0) : Value::map({{"concurrent", std::move(steps)}}); }
Value pause(double seconds) { return Value::map({{"sleep", seconds}}); }
Value lasting(double seconds) { return Value::map({{"duration", seconds}}); }

/// Where puppets stand: "left", "center", "right", a share of the width, or a whole position.
Value placeOf(const Value& at) {
  constexpr double kHeight = 80;
  if (at.isList()) return at;
  double x = at.number();
  // Any text but "left" and "right" means the center. "left" gives [0.25, 0, 0, 80], and the
  // number 0.4 gives [0.4, 0, 0, 80].
  if (at.isText()) x = at.view() == "left" ? 0.25 : at.view() == "right" ? 0.75 : 0.5;
  return Value::list({x, 0, 0, kHeight});
}
/// A position beyond the left or right edge of the screen.
Value outside(std::string_view side) { return placeOf(side == "left" ? -0.3 : 1.3); }

// --- the recipes

struct Open {
  float open = 0.3f;
  FIELDS(open)
};
// Fading the curtain out uncovers the stage: {"open": 0.5} does it with a duration of 0.5.
Value writeOut(const Open& recipe, const StoryRecipes&) { return act("curtain", "fadeOut", lasting(recipe.open)); }

struct Close {
  float close = 0.3f;
  FIELDS(close)
};
Value writeOut(const Close& recipe, const StoryRecipes&) {
  // The dialogue hides while the curtain closes, not after it.
  return together(Value::list({act("dialogue", "hide"), act("curtain", "fadeIn", lasting(recipe.close))}));
}

struct Say {
  // One text or a list of them; a number stands for a numbered text of this story.
  Value say;
  // The speaker's id stands in `left` or `right`, which is the side where the name shows; "" is a voice without a
  // puppet.
  std::optional<std::string> left, right, name;
  std::string mark, staticPoint, audio;
  bool rock = false;
  FIELDS(say, left, right, name, mark, rock, staticPoint, audio)
};
Value writeOut(const Say& recipe, const StoryRecipes& recipes) {
  // If both sides are given, `right` wins, here and for the location below.
  const std::string speaker = recipe.right.value_or(recipe.left.value_or(""));
  // Without a speaker and a name the text is narration and stands in the center. {"say": 1,
  // "right": "H002"} shows on the right under the name "H002_Name"; a given `name` replaces that
  // key.
  const bool narrated = speaker.empty() && !recipe.name;
  Value speak = Value::map({{"location", narrated       ? "center"
                                         : recipe.right ? "right"
                                                        : "left"},
                            {"name", recipe.name.value_or(speaker.empty() ? "" : speaker + "_Name")},
                            {"speakings", Value::list({speaker})},
                            {"content", recipes.textKeys(recipe.say)}});
  if (!recipe.staticPoint.empty()) speak.set("staticPoint", recipe.staticPoint);
  if (!recipe.audio.empty()) speak.set("audio", recipe.audio);
  Value steps = Value::list();
  // The rocking, the mark and the text go into one list, which together() starts at the same time.
  if (recipe.rock) steps.push(act(speaker, "rock"));
  if (!recipe.mark.empty())
    steps.push(Value::list({act(recipe.mark, "updateNode", Value::map({{"visible", true}})),
                            act(recipe.mark, "play", Value::map({{"loop", true}, {"over", speaker}}))}));
  steps.push(act("dialogue", "speak", speak));
  if (recipe.mark.empty()) return together(steps);
  // The mark plays in a loop, so it is hidden in a step of its own after the text. Among the
  // concurrent steps it would vanish at the start.
  return Value::list({together(steps), act(recipe.mark, "updateNode", Value::map({{"visible", false}}))});
}

struct Enter {
  std::string enter, as, from, side, mark, staticPoint;
  Value at = "center", say;
  std::optional<std::string> name;
  float duration = 0.3f, scale = 0.8f;
  std::optional<int> zorder, forward;
  bool rock = false;
  FIELDS(enter, as, at, from, say, side, name, mark, duration, scale, zorder, forward, rock, staticPoint)
};
Value writeOut(const Enter& recipe, const StoryRecipes& recipes) {
  const Value place = placeOf(recipe.at);
  // `as` gives the puppet an id other than its model, so that one model can appear twice. Later
  // recipes must then use that id.
  const std::string& id = recipe.as.empty() ? recipe.enter : recipe.as;
  Value portrait = Value::map({{"id", id},
                               {"modelId", recipe.enter},
                               {"scale", recipe.scale},
                               {"position", recipe.from.empty() ? place : outside(recipe.from)}});
  // Left out when the script doesn't give them, so that zero remains a value that a script can
  // set.
  if (recipe.zorder) portrait.set("zorder", *recipe.zorder);
  if (recipe.forward) portrait.set("forward", *recipe.forward);
  // The fade and the move share one duration, so a puppet that comes from the side is fully
  // visible when it arrives.
  Value steps = Value::list({act(id, "fadeIn", lasting(recipe.duration))});
  if (!recipe.from.empty())
    steps.push(act(id, "moveTo", Value::map({{"duration", recipe.duration}, {"position", place}})));
  // The portrait must exist before its opacity can be set, and the opacity must be zero before the
  // fade begins, or the puppet would show at full strength first.
  Value all =
      Value::list({act("dialogue", "addPortrait", portrait), act(id, "updateNode", Value::map({{"opacity", 0}}))});
  // Without words the recipe is over once the puppet has come in.
  if (recipe.say.isNull()) {
    all.push(together(steps));
    return all;
  }
  // The line is handed to the `say` recipe, so names, marks and text keys follow the same rules
  // there.
  Say line{.say = recipe.say, .name = recipe.name, .mark = recipe.mark, .staticPoint = recipe.staticPoint};
  line.rock = recipe.rock;
  // Without `side`, the place decides: "right" stands at 0.75 and gives the right side, while
  // "center" at 0.5 gives the left. A given `side` other than "right" also means left.
  const bool right = recipe.side.empty() ? place.at(0).number() > 0.5 : recipe.side == "right";
  (right ? line.right : line.left) = id;
  // Joins the fade, so the puppet begins to speak while it still comes in.
  steps.push(writeOut(line, recipes));
  all.push(together(steps));
  return all;
}

struct Leave {
  Value leave;
  // A side of the screen, not a place on it: "left" leads to -0.3, beyond the edge, and any other
  // text to 1.3. Empty means fading out on the spot.
  std::string to;
  // Optional, because the default depends on the way out: 0.5 for a fade, 0.3 for a move.
  std::optional<float> duration;
  FIELDS(leave, to, duration)
};
Value writeOut(const Leave& recipe, const StoryRecipes&) {
  Value steps = Value::list();
  // A single id is treated as a list of one, and all who are named leave at the same time.
  const Value all = recipe.leave.isList() ? recipe.leave : Value::list({recipe.leave});
  for (const Value& who : all.items())
    steps.push(recipe.to.empty()
                   ? act(who.view(), "fadeOut", lasting(recipe.duration.value_or(0.5f)))
                   : act(who.view(), "moveTo",
                         Value::map({{"duration", recipe.duration.value_or(0.3f)}, {"position", outside(recipe.to)}})));
  return together(steps);
}

struct Slide {
  std::string slide;
  Value to;
  float duration = 0.3f;
  FIELDS(slide, to, duration)
};
Value writeOut(const Slide& recipe, const StoryRecipes&) {
  // Here `to` is a place on the stage, as in `at` of the `enter` recipe: "left" means 0.25.
  return act(recipe.slide, "moveTo", Value::map({{"duration", recipe.duration}, {"position", placeOf(recipe.to)}}));
}

struct Hop {
  std::string hop;
  int times = 1;
  float height = 60;
  FIELDS(hop, times, height)
};
Value writeOut(const Hop& recipe, const StoryRecipes&) {
  constexpr double kSeconds = 0.1;
  Value steps = Value::list();
  // Each hop is a move up and the same move down, so the puppet ends where it began. Two hops make
  // four moves of 0.1 seconds, 0.4 in all. More than ten hops are cut to ten.
  for (int i = 0; i < recipe.times && i < 10; ++i)
    for (const float way : {recipe.height, -recipe.height})
      steps.push(
          act(recipe.hop, "moveBy", Value::map({{"duration", kSeconds}, {"deltaPosition", Value::list({0, way})}})));
  return steps;
}

struct Mark {
  std::string mark, over;
  FIELDS(mark, over)
};
Value writeOut(const Mark& recipe, const StoryRecipes&) {
  // Without a loop the animation plays once, and the mark is hidden when that step is over. The
  // order matters: show, play, hide.
  return Value::list({act(recipe.mark, "updateNode", Value::map({{"visible", true}})),
                      act(recipe.mark, "play", Value::map({{"loop", false}, {"over", recipe.over}})),
                      act(recipe.mark, "updateNode", Value::map({{"visible", false}}))});
}

struct Card {
  std::string card, time;
  FIELDS(card, time)
};
Value writeOut(const Card& recipe, const StoryRecipes& recipes) {
  // The background comes from the place that the recipes hold at this moment; the recipe itself
  // gives just the caption and the time.
  return act("changeMapAnim", "play",
             Value::map({{"bgRes", recipes.place()}, {"placeName", recipe.card}, {"time", recipe.time}}));
}

struct Phone {
  std::string phone;
  std::optional<std::string> name, from;
  Value lines;
  FIELDS(phone, name, from, lines)
};
Value writeOut(const Phone& recipe, const StoryRecipes& recipes) {
  constexpr const char *kPlayer = "H001", *kPlayerName = "story_name_2";
  // The caller's name is a text key, by default made from the model: "H002" gives "H002_Name".
  const std::string name = recipe.name.value_or(recipe.phone + "_Name");
  Value content = Value::list();
  for (const Value& line : recipe.lines.items()) {
    // {"me": 4} is a line of the player and stands on the right; a bare 4 or a text is the
    // caller's and stands on the left.
    const bool own = line.contains("me");
    content.push(Value::map({{"location", own ? "Right" : "Left"},
                             {"modelId", own ? kPlayer : recipe.phone},
                             {"name", own ? kPlayerName : name},
                             {"text", recipes.textKey(own ? line["me"] : line)}}));
  }
  Value call = Value::map({{"modelId", recipe.phone}, {"name", name}, {"content", content}});
  if (recipe.from) call.set("from", *recipe.from);
  // The phone vibrates while the notice shows, then the whole conversation runs as one step, and
  // the phone is hidden after it.
  return Value::list({together(Value::list(
                          {Value::map({{"vibrate", 0.4}}),
                           act("phoneDialogueTips", "show", Value::map({{"modelId", recipe.phone}, {"text", name}}))})),
                      act("phoneDialogue", "speak", call), act("phoneDialogue", "hide")});
}

/// Shows texts before the closed red curtain, while the stage behind it waits.
Value beforeDrapes(std::optional<float> open, const Value& words) {
  // With `open`, the scene is still behind the curtain. The drapes therefore close in no time
  // first, and the curtain fades out after that, or the stage would be seen for a moment. Without
  // `open`, the drapes close at their own pace.
  Value steps = Value::list({open ? act("drapes", "close", lasting(0)) : act("drapes", "close")});
  if (open) steps.push(act("curtain", "fadeOut", lasting(*open)));
  steps.push(words);
  steps.push(act("drapes", "open"));
  return steps;
}

struct Caption {
  Value caption;
  std::optional<float> open;
  FIELDS(caption, open)
};
Value writeOut(const Caption& recipe, const StoryRecipes& recipes) {
  const Value keys = recipes.textKeys(recipe.caption);
  Value words = Value::list();
  // Each text gets its own typing step, one after another; the fade below comes once, after the
  // last.
  for (const Value& key : keys.items())
    words.push(act("bz1", "typeOut", Value::map({{"content", key}, {"interval", 0.12}})));
  words.push(act("bz1", "fadeOut", lasting(1)));
  return beforeDrapes(recipe.open, words);
}

struct Aside {
  Value aside;
  std::optional<float> open;
  FIELDS(aside, open)
};
Value writeOut(const Aside& recipe, const StoryRecipes& recipes) {
  // Unlike a caption, an aside hands over all its texts in a single step.
  return beforeDrapes(recipe.open, act("aside", "play", Value::map({{"texts", recipes.textKeys(recipe.aside)}})));
}

struct Dim {
  float dim = 0.78f;
  FIELDS(dim)
};
/// Side stories play over whatever screen is open, which goes dark behind the puppets.
Value writeOut(const Dim& recipe, const StoryRecipes&) {
  constexpr int kBehindAll = -2;
  // The opacity and the order are set before the color is shown, so that it never covers the
  // puppets.
  return Value::list({act("colorBg2", "updateNode", Value::map({{"opacity", recipe.dim}, {"zorder", kBehindAll}})),
                      act("colorBg2", "show", Value::map({{"bgColor", "#000000"}}))});
}

struct Farewell {
  std::string farewell;
  Value say;
  std::optional<std::string> name;
  float lasts = 0;
  FIELDS(farewell, say, name, lasts)
};
/// The last text of a puppet, which then disappears. The recipe takes at least `lasts` seconds, however fast the player
/// reads.
Value writeOut(const Farewell& recipe, const StoryRecipes& recipes) {
  // The speaker is passed as `right`, so the name shows on that side. The fade comes after the
  // text, and the dialogue hides last.
  const Value words =
      Value::list({writeOut(Say{.say = recipe.say, .right = recipe.farewell, .name = recipe.name}, recipes),
                   act(recipe.farewell, "fadeOut", lasting(0.1)), act("dialogue", "hide")});
  // The words are one entry beside the pause, so the longer of the two decides: with `lasts` at 5,
  // words that take 2 seconds still leave 3 to wait. Zero sets no minimum.
  return recipe.lasts > 0 ? together(Value::list({words, pause(recipe.lasts)})) : words;
}

struct Remark {
  std::string remark;
  FIELDS(remark)
};
/// One sentence over the open screen, which goes dark behind it. One tap ends the story. The story's name is the key
/// of the text.
Value writeOut(const Remark& recipe, const StoryRecipes& recipes) {
  // An `open` of zero uncovers the screen at once. The story's name goes through as a text, so
  // textKey() adds no number to it.
  return Value::list({writeOut(Open{.open = 0}, recipes), act("skipButton", "hide"),
                      act("colorBg", "updateNode", Value::map({{"zorder", -1}, {"opacity", 0.55}})),
                      act("colorBg", "show", Value::map({{"bgColor", "#0D0A22"}})),
                      writeOut(Enter{.enter = recipe.remark, .side = "left", .say = recipes.texts()}, recipes),
                      together(Value::list({act("dialogue", "hide"), act(recipe.remark, "fadeOut", lasting(0.05))}))});
}

struct Flash {
  std::vector<std::string> flash;
  float duration = 0.3f;
  FIELDS(flash, duration)
};
Value writeOut(const Flash& recipe, const StoryRecipes&) {
  Value flashes = Value::list();
  // The one duration applies to each color in the list.
  for (const std::string& color : recipe.flash)
    flashes.push(Value::map({{"color", color}, {"duration", recipe.duration}}));
  return act("mask", "flashScreen", Value::map({{"arr", flashes}}));
}

struct Ask {
  std::string ask;
  Value answers;
  FIELDS(ask, answers)
};
Value writeOut(const Ask& recipe, const StoryRecipes&) {
  Value cases = Value::list();
  // Each key of `answers` is an option's id: {"1": [...]} becomes a case that holds when
  // "curOptionId" is "1". The steps may be recipes, since expand() goes through the branches of
  // what is returned here.
  for (const auto& [option, steps] : recipe.answers.members())
    cases.push(Value::map(
        {{"if", Value::map({{"getVar", Value::map({{"curOptionId", std::string(option)}})}})}, {"do", steps}}));
  return Value::list({act("option", "speak", Value::map({{"option", recipe.ask}})), Value::map({{"branch", cases}})});
}

struct Banter {
  std::string banter;
  Value say;
  FIELDS(banter, say)
};
/// A dialogue during a battle: the rival begins, and the rival and the player's hero speak in turn.
Value writeOut(const Banter& recipe, const StoryRecipes& recipes) {
  // The curtain is made invisible, so that the battle stays in view behind the dialogue.
  Value steps = Value::list({act("curtain", "updateNode", Value::map({{"visible", false}}))});
  bool own = false;
  const Value keys = recipes.textKeys(recipe.say);
  // The turns alternate by position in the list: of three texts, the rival has the first and
  // third, and "H001" has the second.
  for (const Value& key : keys.items()) {
    const std::string who = own ? "H001" : recipe.banter;
    steps.push(act("battleDialogue", "speak",
                   Value::map({{"isLeft", own}, {"modelId", who}, {"name", who + "_Name"}, {"content", key}})));
    own = !own;
  }
  steps.push(act("battleDialogue", "hide"));
  return steps;
}

struct Uncover {
  // The recipe is chosen by its name, and writeOut() doesn't use the value.
  bool uncover = true;
  FIELDS(uncover)
};
/// Lets the scene play over the game's own screens. It has no skip button then.
Value writeOut(const Uncover&, const StoryRecipes&) {
  return Value::list({act("skipButton", "hide"), act("curtain", "updateNode", Value::map({{"visible", false}}))});
}

struct GoHome {
  bool goHome = true;
  FIELDS(goHome)
};
/// The first steps of tutorials that start from the home screen.
Value writeOut(const GoHome&, const StoryRecipes&) {
  const Value mask = Value::map({{"touchMask", true}});
  // A branch with one case serves as a plain "if": when the condition doesn't hold, no other case
  // is there to run.
  const auto when = [](const Value& condition, const Value& step) {
    return Value::map({{"branch", Value::list({Value::map({{"if", condition}, {"do", step}})})}});
  };
  // The home view must be there before the popups are waited for. Each of those waits depends on a
  // check, because a tutorial would otherwise wait for the closing of a view that never opened.
  return Value::list(
      {Value::map({{"checkGuideView", "homeView"}}), Value::map({{"wait", "enter_home_view"}, {"mask", mask}}),
       when(Value::map({{"isPlayerLevelUp", true}}), Value::map({{"wait", "exit_playerlevelup_view"}})),
       when(Value::map({{"hasNewSystem", "HOME"}}), Value::map({{"wait", "exit_newsystem_view"}, {"mask", mask}}))});
}

// Hides the struct of a recipe behind two plain functions, so that recipes of different types fit
// into one map. `fault` returns "" when the arguments are right, and expand() asks it before it
// calls `write`.
struct Recipe {
  std::string (*fault)(const Value&);
  Value (*write)(const Value&, const StoryRecipes&);
};
template <class R>
Recipe recipe() {
  return {argumentFault<R>,
          [](const Value& from, const StoryRecipes& recipes) { return writeOut(readFields<R>(from), recipes); }};
}

// A new recipe needs a struct with FIELDS, a writeOut() for it and an entry here. The name must
// equal the field that comes first in a script. No recipe may write a step that begins with its
// own name, because expand() would then go on without end.
const std::map<std::string, Recipe, std::less<>> kRecipes{
    {"open", recipe<Open>()},       {"close", recipe<Close>()},     {"say", recipe<Say>()},
    {"enter", recipe<Enter>()},     {"leave", recipe<Leave>()},     {"slide", recipe<Slide>()},
    {"hop", recipe<Hop>()},         {"mark", recipe<Mark>()},       {"card", recipe<Card>()},
    {"phone", recipe<Phone>()},     {"caption", recipe<Caption>()}, {"aside", recipe<Aside>()},
    {"flash", recipe<Flash>()},     {"dim", recipe<Dim>()},         {"farewell", recipe<Farewell>()},
    {"remark", recipe<Remark>()},   {"ask", recipe<Ask>()},         {"banter", recipe<Banter>()},
    {"uncover", recipe<Uncover>()}, {"goHome", recipe<GoHome>()},
};

}  // namespace

Value StoryRecipes::textKey(const Value& text) const {
  // In a story with the prefix "june", the number 3 becomes "june_3". A text is taken as a
  // complete key.
  return text.isNumber() ? Value(_texts + "_" + text.text()) : text;
}

Value StoryRecipes::textKeys(const Value& texts) const {
  Value keys = Value::list();
  // Callers can rely on a list: a single text comes back as a list of one.
  if (!texts.isList()) return keys.push(textKey(texts)), keys;
  for (const Value& text : texts.items()) keys.push(textKey(text));
  return keys;
}

Value StoryRecipes::expand(const Value& step) {
  // The list keeps its shape: a recipe that writes several steps becomes a list within the list.
  if (step.isList()) {
    Value steps = Value::list();
    for (const Value& each : step.items()) steps.push(expand(each));
    return steps;
  }
  if (!step.isMap() || step.empty()) return step;
  // The first member alone decides. {"enter": "H002", "say": 1} is an `enter` recipe, although
  // `say` is a recipe too.
  const std::string_view name = (*step.members().begin()).first;
  if (const auto found = kRecipes.find(name); found != kRecipes.end()) {
    if (const std::string fault = found->second.fault(step); !fault.empty()) {
      _faults.push_back(fault + " in " + writeJson(step));
      // An empty list takes the place of the faulty step, so the rest is still expanded and one
      // pass collects the faults of all steps.
      return Value::list();
    }
    // What a recipe writes may hold further recipes, such as the answers of `ask`, so it goes
    // through expand() again. This ends when only plain steps are left.
    return expand(found->second.write(step, *this));
  }
  // A plain step is kept, except that the steps inside "concurrent" and "branch" are expanded,
  // too.
  Value written = step;
  if (step.contains("concurrent")) written.set("concurrent", expand(step["concurrent"]));
  if (step.contains("branch")) {
    Value cases = Value::list();
    // Each case is a copy, because its "do" is replaced while the original step stays as it was.
    // The condition in "if" is not touched.
    for (Value each : step["branch"].items()) {
      if (each.isMap()) each.set("do", expand(each["do"]));
      cases.push(std::move(each));
    }
    written.set("branch", cases);
  }
  return written;
}

}  // namespace qel
