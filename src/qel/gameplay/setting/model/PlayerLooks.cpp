/*
 * Decides which heads, frames and backgrounds a player sees and may use, from config rows and from
 * what the player owns. The lists and the checks for a single id go through choice(), so both
 * agree on what is unlocked. The lists differ in what they leave out and how they sort: heads by
 * unlocked and "Order", frames by unlocked and id, backgrounds as the table has them. Nothing is
 * stored here; the methods read the world anew.
 */
#include "qel/gameplay/setting/model/PlayerLooks.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"

namespace qel {

namespace {

constexpr const char* kBackgrounds = "HomeBackground";
constexpr int kForAll = 0, kForIos = 1, kForAndroid = 2;

// An unknown platform gives -1, which equals none of the three constants, so it sees the rows
// meant for all.
bool existsOn(std::string_view platform, std::int64_t wanted) {
  if (wanted == kForAll) return true;
  return wanted == (platform == "ios" ? kForIos : platform == "android" ? kForAndroid : -1);
}

/// Whether players only get this head, frame or background as a reward.
bool isPrize(const Value& row) { return row["UnlockReward"].integer() == 1; }

}  // namespace

const RowKind PlayerHeadRow::kTable = readRows<PlayerHeadRow>("PlayerHead");

// The order matters: an owned id is unlocked, a prize that isn't owned is locked whatever its
// condition says, and only then does the unlock condition decide.
LookChoice PlayerLooks::choice(std::string_view id, const Value& row, const Value& owned) const {
  if (owned.has(id)) return {std::string(id)};
  if (isPrize(row)) return {std::string(id), false, _world.strings().get("Setting_Prize")};
  const Value& condition = row["UnlockCondition"];
  const auto reached = SystemKeeper(_world).isConditionReached(condition);
  // A locked row without its own "ConditionDesc" shows the tip from the check instead.
  if (reached || row["ConditionDesc"].text().empty()) return {std::string(id), reached.reached, reached.tip};
  const std::string hero = _world.config().row<HeroBaseRow>(condition["HEROID"].text()).name;
  // An empty hero name is passed on as it is, rather than looked up as a text key.
  return {std::string(id), false,
          _world.strings().get(row["ConditionDesc"].text(),
                               Value::map({{"HEROID", hero.empty() ? hero : _world.strings().get(hero)},
                                           {"LEVEL", condition["LEVEL"]}}))};
}

std::vector<LookChoice> PlayerLooks::getShowHeadImgList() const {
  struct Ordered {
    LookChoice choice;
    double order;
  };
  std::vector<Ordered> heads;
  for (const std::string& id : _world.config().getKeysOfTable("PlayerHead")) {
    const auto row = _world.config().row<"PlayerHead">(id);
    // mayWearHead() asks for the same type, so the two must stay in step.
    if (row["Type"].integer() != 1) continue;
    LookChoice head = choice(id, row, _world.get<Player>().getHasHeadImg());
    // A hidden head appears only once it is unlocked.
    if (head.unlocked || row["IsHiddenHead"].integer() == 0) heads.push_back({std::move(head), row["Order"].number()});
  }
  // Unlocked heads come first, then the lower "Order"; heads with equal orders stay as the table
  // has them.
  std::ranges::stable_sort(heads, [](const Ordered& a, const Ordered& b) {
    return a.choice.unlocked != b.choice.unlocked ? a.choice.unlocked : a.order < b.order;
  });
  std::vector<LookChoice> choices;
  for (Ordered& head : heads) choices.push_back(std::move(head.choice));
  return choices;
}

std::vector<LookChoice> PlayerLooks::getShowHeadFrameList(std::string_view platform) const {
  std::vector<LookChoice> frames;
  for (const std::string& id : _world.config().getKeysOfTable("Frame")) {
    const auto row = _world.config().row<"Frame">(id);
    LookChoice frame = choice(id, row, _world.get<Player>().getHeadFrames());
    // Locked prize frames are left out, while a frame locked by a condition stays in the list with
    // its hint.
    if (existsOn(platform, row["Platform"].integer()) && (frame.unlocked || !isPrize(row)))
      frames.push_back(std::move(frame));
  }
  std::ranges::sort(frames, [](const LookChoice& a, const LookChoice& b) {
    return a.unlocked != b.unlocked ? a.unlocked : a.id < b.id;
  });
  return frames;
}

const Value& PlayerLooks::ownedBackgrounds() const { return _world.get<PlayerSync>().part("hasPlayerBackground"); }

std::vector<LookChoice> PlayerLooks::getBackgroundList() const {
  std::vector<LookChoice> places;
  for (const std::string& id : _world.config().getKeysOfTable(kBackgrounds))
    places.push_back(choice(id, _world.config().getRecordById(kBackgrounds, id), ownedBackgrounds()));
  return places;
}

std::string PlayerLooks::getBackground() const {
  const std::string chosen = _world.get<PlayerSync>().part("playerBackground").text();
  // A stored choice that has no row or isn't unlocked gives way to the first id of the table, or
  // to "" when the table is empty.
  if (mayUseBackground(chosen)) return chosen;
  const auto& ids = _world.config().getKeysOfTable(kBackgrounds);
  return ids.empty() ? std::string() : ids.front();
}

bool PlayerLooks::mayUseBackground(std::string_view id) const {
  const Value& row = _world.config().getRecordById(kBackgrounds, id);
  // Without the isMap() test, an owned id whose row is gone would count as unlocked, because
  // choice() looks at ownership first.
  return row.isMap() && choice(id, row, ownedBackgrounds()).unlocked;
}

std::string PlayerLooks::getHeroOfHead(std::string_view headId) const {
  const std::string hero = _world.config().row<PlayerHeadRow>(headId).heroBelong;
  return hero.empty() ? "H001" : hero;
}

bool PlayerLooks::mayWearHead(std::string_view id) const {
  const auto row = _world.config().row<"PlayerHead">(id);
  return row["Type"].integer() == 1 && choice(id, row, _world.get<Player>().getHasHeadImg()).unlocked;
}

bool PlayerLooks::mayWearFrame(std::string_view id) const {
  const auto row = _world.config().row<"Frame">(id);
  return row.isMap() && choice(id, row, _world.get<Player>().getHeadFrames()).unlocked;
}

}  // namespace qel
