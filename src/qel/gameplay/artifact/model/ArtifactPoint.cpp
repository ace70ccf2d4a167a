/*
 * Answers what a point's config and its artifact's stage make of its level: its name, highest
 * level and skill, and whether it can rise. getLockState() decides the last, and getShowState()
 * only translates its answer for the screen.
 */
#include "qel/gameplay/artifact/model/ArtifactPoint.h"

#include <algorithm>

#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

const Value& forStage(const Value& byStage, int stage) {
  if (!byStage.isList()) return byStage;
  // Stages count from 1 and the list from 0; stage 0 is read as 1. With [10, 20], stage 2 gives
  // 20, and stage 3 falls back to 10.
  const Value& own = byStage.at(static_cast<std::size_t>(std::max(stage, 1) - 1));
  return own.isNull() ? byStage.at(0) : own;
}

std::string ArtifactPoint::getName() const { return forStage(_config["Name"], _artifact.getStage()).text(); }

int ArtifactPoint::getMaxLevel(int stage) const {
  return forStage(_config["MaxLevel"], stage ? stage : _artifact.getStage()).asInt();
}

// In stage 3, with highest levels of 10 and 20 in the stages before and level 4 now, this gives
// 34.
int ArtifactPoint::getSubShowLevel() const {
  int sum = _level;
  for (int stage = 1; stage < _artifact.getStage(); ++stage) sum += getMaxLevel(stage);
  return sum;
}

std::string ArtifactPoint::getSkill(int stage) const {
  const int worn = std::max(stage ? stage : _artifact.getStage(), 1);
  // Unlike forStage(), this doesn't fall back to the first stage's entry.
  return _config["Skill"].at(static_cast<std::size_t>(worn - 1)).text();
}

int ArtifactPoint::getPrePointNeedLevel() const {
  return forStage(_config["PrePointLevel"], _artifact.getStage()).asInt();
}

ArtifactPointLockState ArtifactPoint::getLockState() const {
  if (_artifact.getStage() == 0) return ArtifactPointLockState::kLock;
  // Tested before the offer and the point before, so a full point is kNotCanUp whatever these say.
  if (isMax()) return ArtifactPointLockState::kNotCanUp;
  if (_artifact.growsBy() == ArtifactGrowsBy::Choices)
    return _artifact.isOffered(_id) ? ArtifactPointLockState::kCanUp : ArtifactPointLockState::kLock;
  const ArtifactPoint* before = _artifact.getPointById(getPrePoint());
  return !before || before->getLevel() >= getPrePointNeedLevel() ? ArtifactPointLockState::kCanUp
                                                                 : ArtifactPointLockState::kLock;
}

ArtifactPointShowState ArtifactPoint::getShowState() const {
  switch (getLockState()) {
    case ArtifactPointLockState::kCanUp:
      return _artifact.getStage() == 1 && _level == 0 ? ArtifactPointShowState::kActive
                                                      : ArtifactPointShowState::kCanUp;
    case ArtifactPointLockState::kNotCanUp:
      return ArtifactPointShowState::kMaxLevel;
    default:
      return ArtifactPointShowState::kLock;
  }
}

}  // namespace qel
