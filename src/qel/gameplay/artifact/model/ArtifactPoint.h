#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/artifact/model/ArtifactConfig.h"

namespace qel {

class Artifact;

/// What the data writes for each coat, from the first; a coat without an entry takes the first one's. Data that is no
/// list holds for all.
const Value& forStage(const Value& byStage, int stage);

/// One of the spots that make a Prop grow. Its level is that of the coat the Prop wears; earlier coats count in full.
class ArtifactPoint {
 public:
  ArtifactPoint(const Artifact& artifact, std::string id, const Value& config)
      : _artifact(artifact), _id(std::move(id)), _config(config) {}

  const std::string& getId() const { return _id; }
  /// A row of "ArtifactPoint", or of "ArtifactPemiroa" for the kind that grows by choice.
  const Value& getConfig() const { return _config; }
  /// A text key.
  std::string getName() const;
  /// Its place on the Prop, from 1.
  int getPosition() const { return _config["Position"].asInt(); }

  int getLevel() const { return _level; }
  void setLevel(int level) { _level = level; }
  /// Of a coat; 0 stands for the one that is worn.
  int getMaxLevel(int stage = 0) const;
  bool isMax() const { return _level >= getMaxLevel(); }
  /// With all levels of earlier coats.
  int getSubShowLevel() const;
  /// What it gives in a coat, at the point's level.
  std::string getSkill(int stage = 0) const;

  ArtifactPointLockState getLockState() const;
  ArtifactPointShowState getShowState() const;
  /// The point that has to come first, and how far; "" when none has to.
  std::string getPrePoint() const { return _config["PrePoint"].text(); }
  int getPrePointNeedLevel() const;

 private:
  const Artifact& _artifact;
  std::string _id;
  const Value& _config;
  int _level = 0;
};

}  // namespace qel
