#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/artifact/model/ArtifactConfig.h"

namespace qel {

class Artifact;

/// The entry for a stage, from a list with one for each. A stage without an entry has that of the first. Data that is
/// no list holds for all stages.
const Value& forStage(const Value& byStage, int stage);

/// One of the points in which an artifact grows. Its level is that in the artifact's present stage; earlier stages
/// count in full.
class ArtifactPoint {
 public:
  ArtifactPoint(const Artifact& artifact, std::string id, const Value& config)
      : _artifact(artifact), _id(std::move(id)), _config(config) {}

  const std::string& getId() const { return _id; }
  /// A row of "ArtifactPoint", or of "ArtifactPemiroa" for the kind that grows by choice.
  const Value& getConfig() const { return _config; }
  /// A text key.
  std::string getName() const;
  /// The point's place on the artifact, from 1.
  int getPosition() const { return _config["Position"].asInt(); }

  int getLevel() const { return _level; }
  void setLevel(int level) { _level = level; }
  /// The highest level in a stage; 0 stands for the present one.
  int getMaxLevel(int stage = 0) const;
  bool isMax() const { return _level >= getMaxLevel(); }
  /// The level together with those of earlier stages.
  int getSubShowLevel() const;
  /// The skill that the point gives in a stage; its level is the point's.
  std::string getSkill(int stage = 0) const;

  ArtifactPointLockState getLockState() const;
  ArtifactPointShowState getShowState() const;
  /// The point that has to be raised before this one, to getPrePointNeedLevel(); "" for none.
  std::string getPrePoint() const { return _config["PrePoint"].text(); }
  int getPrePointNeedLevel() const;

 private:
  const Artifact& _artifact;
  std::string _id;
  const Value& _config;
  int _level = 0;
};

}  // namespace qel
