/*
 * Turns the unlock conditions of an artifact into lines of text, each with whether it is met. The
 * config holds groups of ways: one way is enough for its group, and isReached asks for all groups.
 * checkWay judges a single way against the player, the stages, the heroes or another artifact, and
 * artifactConditions joins the results of a group into one line.
 */
#include "qel/gameplay/artifact/model/ArtifactCondition.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {
namespace {

std::string nameOf(const Artifact& artifact) {
  const std::string second = artifact.getName(2);
  return second.empty() ? artifact.getName() : artifact.getName() + ", " + second;
}

/// Checks one way to meet a condition. The result has no text when the kind or what it names is unknown.
ArtifactCondition checkWay(World& world, const Artifact& artifact, std::string_view kind, const Value& wanted) {
  const Strings& strings = world.strings();
  if (kind == "PLAYER")
    return {world.get<Player>().getLevel() >= wanted.integer(),
            strings.get("Artifact_Text51", Value::map({{"level", wanted}})),
            {}};
  if (kind == "STAGE") {
    const BaseStagePoint* point = world.get<Stages>().getPointById(wanted.text());
    if (!point) return {};
    return {world.get<Stages>().isPass(wanted.text()),
            strings.get("Artifact_Text48", Value::map({{"blockStr", world.get<Stages>().pointNumber(*point)}})),
            {}};
  }
  if (kind == "OWN_HERO") {
    const std::string hero = wanted["HeroId"].text();
    const std::string name = strings.get(world.config().row<HeroBaseRow>(hero).name);
    return {world.get<HeroList>().hasHero(hero),
            strings.get("ArtifactUnlockHeroCondiDesc", Value::map({{"heroName", name}})),
            {}};
  }
  const bool previous = kind == "ARTIFACT";
  // For "ARTIFACT" the other artifact comes from the config row of this one, and for the other
  // kinds from the condition itself. The phase is part of the condition in either case.
  const Artifact* other = world.get<ArtifactList>().getArtifactById(
      previous ? artifact.getConfig()["PreArtifact"].view() : wanted["artifactId"].view());
  if (!other || (!previous && kind != "ARTIFACT_REACH" && kind != "ARTIFACT_MAX")) return {};
  const int phase = wanted["phase"].asInt();
  // With phase 2, "ARTIFACT_REACH" is met as soon as the other artifact enters stage 2,
  // "ARTIFACT_MAX" only when all its points are full there or it is in stage 3. Neither asks for
  // the other's lock state, so artifacts that name each other can't cause endless recursion.
  const bool met = previous                   ? other->getStage() == phase
                   : kind == "ARTIFACT_REACH" ? other->getStage() >= phase
                                              : other->isStageDone(phase);
  const char* key = previous                   ? "Artifact_Text49"
                    : kind == "ARTIFACT_REACH" ? "ArtifactLock_Text1"
                                               : "ArtifactLock_Text2";
  const Value words =
      Value::map({{"name", nameOf(*other)}, {"stage", strings.get("Artifact_Coat_" + std::to_string(phase))}});
  // The id is given only while the way isn't met.
  return {met, strings.get(key, words), met ? std::string() : other->getId()};
}

}  // namespace

std::vector<ArtifactCondition> artifactConditions(World& world, const Artifact& artifact) {
  std::vector<ArtifactCondition> lines;
  for (const Value& group : artifact.getUnLockCond().items()) {
    ArtifactCondition& line = lines.emplace_back();
    for (const Value& ways : group.items())
      for (const auto& [kind, wanted] : ways.members()) {
        const ArtifactCondition way = checkWay(world, artifact, kind, wanted);
        // An unknown way is skipped whole, so it can neither meet the line nor leave a separator
        // in its text.
        if (way.text.empty()) continue;
        line.text += (line.text.empty() ? "" : world.strings().get("Artifact_UI_8")) + way.text;
        line.met = line.met || way.met;
        // The first unmet artifact wins. A line that is met by another way can still carry its id,
        // so the id alone doesn't mean that the line is open.
        if (line.artifactId.empty()) line.artifactId = way.artifactId;
      }
  }
  return lines;
}

// Without any conditions this is true, so an artifact with an empty list can be unlocked at once.
bool isReached(const std::vector<ArtifactCondition>& conditions) {
  return std::ranges::all_of(conditions, [](const ArtifactCondition& one) { return one.met; });
}

}  // namespace qel
