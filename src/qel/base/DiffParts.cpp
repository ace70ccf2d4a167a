/*
 * Splits an answer about the player's data into parts and hands each to the receivers that asked
 * for it. The table fixes the order, whatever order the receivers registered in: deletions come
 * first, and level parts stand on both sides of the general player change. Once all parts are
 * through, events tell the rest of the game.
 */
#include "qel/base/DiffParts.h"

#include <string_view>

#include "legs/World.h"
#include "qel/base/Events.h"

namespace qel {

namespace {

// Deletions reads from "del", the others from "d". LevelOnly rows are skipped without a level in
// the diff. apply() doesn't tell Always from Diff: with its empty path, Unlocks gets the whole
// diff.
enum class Source { Diff, Deletions, LevelOnly, Always };

struct Place {
  DiffPart part;
  Source source;
  std::string_view path;  // under "player"; empty for the whole
};

// The order of the rows is the order in which the parts are applied.
constexpr Place kPlaces[] = {
    {DiffPart::DeletePlayer, Source::Deletions, ""},
    {DiffPart::DeleteShop, Source::Deletions, ""},
    {DiffPart::DeleteTasks, Source::Deletions, ""},
    {DiffPart::DeleteClubArena, Source::Deletions, "playerClubArena"},
    {DiffPart::DeleteAutoChess, Source::Deletions, "fightCardPlayData"},
    {DiffPart::BeforeLevel, Source::LevelOnly, ""},
    {DiffPart::BeforeLevelPractice, Source::LevelOnly, ""},
    {DiffPart::Player, Source::Diff, ""},
    {DiffPart::Shop, Source::Diff, ""},
    {DiffPart::TaskCenter, Source::Diff, "taskCenter"},
    {DiffPart::Arena, Source::Diff, "arena"},
    {DiffPart::GroupArena, Source::Diff, "groupArena"},
    {DiffPart::ClubArena, Source::Diff, "playerClubArena"},
    {DiffPart::HeroPresents, Source::Diff, "stagePresenInfo"},
    {DiffPart::StageBadges, Source::Diff, "stageBadgeInfo"},
    {DiffPart::EventPoints, Source::Diff, "globalEggs"},
    {DiffPart::SurprisePoints, Source::Diff, "globalEggs.customEgg.continueDiamondInfos"},
    {DiffPart::Worship, Source::Diff, "playerWorship"},
    {DiffPart::Tournament, Source::Diff, "tourData"},
    {DiffPart::ClubTreasure, Source::Diff, "playerClub.playerTVInfo"},
    {DiffPart::ClubTreasurePrize, Source::Diff, "playerClub.playerTVInfo.bigPrize"},
    {DiffPart::ClubTreasureFinish, Source::Diff, "playerClub.playerTVInfo.manualFinish"},
    {DiffPart::Supply, Source::Diff, "recoverInfo"},
    {DiffPart::CrossArena, Source::Diff, "crossArena"},
    {DiffPart::AfterLevelPractice, Source::LevelOnly, ""},
    {DiffPart::AfterLevelDiscount, Source::LevelOnly, ""},
    {DiffPart::AutoChess, Source::Diff, "fightCardPlayData"},
    {DiffPart::Unlocks, Source::Always, ""},
};

// Follows a dotted path one key at a time and gives null as soon as a key is missing.
// "playerClub.playerTVInfo.bigPrize" looks up playerClub, then playerTVInfo in it, then bigPrize
// in that. The last key has no dot, which leaves the path empty and ends the loop.
const Value* findPath(const Value& from, std::string_view path) {
  const Value* found = &from;
  while (found && !path.empty()) {
    const std::size_t dot = path.find('.');
    found = found->find(path.substr(0, dot));
    path = dot == std::string_view::npos ? std::string_view() : path.substr(dot + 1);
  }
  return found;
}

}  // namespace

// Adds to earlier receivers of the same part instead of replacing them. They run in the order in
// which they were added.
void DiffParts::take(DiffPart part, Receiver receiver) { _receivers.emplace(part, std::move(receiver)); }

void DiffParts::apply(const Value& diff, const Value& del) const {
  // The presence of the key decides, not a comparison with the old level, so the parts before and
  // after the level change run for the same answers.
  const bool levelChanges = diff["player"].has("level");
  for (const Place& place : kPlaces) {
    if (place.source == Source::LevelOnly && !levelChanges) continue;
    const Value& whole = place.source == Source::Deletions ? del : diff;
    const Value* part = place.path.empty() ? &whole : findPath(whole["player"], place.path);
    // A finished club treasure is told by a false that counts; everywhere else null and false are no change.
    if (!part || (!part->present() && place.part != DiffPart::ClubTreasureFinish)) continue;
    // Rows may overlap: a new bigPrize reaches ClubTreasure first, inside the whole playerTVInfo,
    // and then ClubTreasurePrize by itself.
    const auto [first, last] = _receivers.equal_range(place.part);
    for (auto receiver = first; receiver != last; ++receiver) receiver->second(*part);
  }
}

void DiffParts::synchronize(World& world, const Value& answer) const {
  if (!answer.has("d") && !answer.has("del")) return;
  // A missing half becomes an empty map, so an answer with only "del" still goes through apply(),
  // and the first event then carries an empty diff.
  const Value diff = answer.has("d") ? answer["d"] : Value::map();
  apply(diff, answer.has("del") ? answer["del"] : Value::map());
  // The events come after all receivers, so that listeners find the data complete. They are sent
  // even if no receiver took anything.
  world.dispatch(EVT_PLAYER_SYNCHRONIZED, diff);
  world.dispatch(EVT_REDPOINT_REFRESH);
  world.dispatch(EVT_EVEVTPOINTS_REFRESH);
  world.dispatch(EVT_RESOURCEDOUBLE_REFRESH);
}

}  // namespace qel
