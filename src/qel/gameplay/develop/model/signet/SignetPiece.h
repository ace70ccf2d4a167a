#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// A signet. On a board it gives attributes to all heroes; otherwise it is idle, and can be spent to raise another one.
class SignetPiece {
 public:
  /// `configId` is a row of "SignetPiece".
  SignetPiece(World& world, std::string id, std::string configId);

  const std::string& getId() const { return _id; }
  const std::string& getConfigId() const { return _configId; }
  RowOf<"SignetPiece"> getConfig() const { return _config; }
  int getType() const { return _config["Type"].asInt(); }
  int getQuality() const { return _config["Quality"].asInt(); }
  int getOrder() const { return _config["Order"].asInt(); }
  int getMaxLevel() const { return _config["MaxLevel"].asInt(); }
  std::string getName() const;
  std::string getDesc() const;

  int getLevel() const { return _level; }
  std::int64_t getExp() const { return _exp; }
  bool getIsInUse() const { return _inUse == true; }
  /// Whether the signet is on no board. Until the server has sent its state, it is neither idle nor in use.
  bool isIdle() const { return _inUse == false; }
  /// Experience from `level` to the next.
  std::int64_t getExpByLevel(int level) const;
  /// The experience that another signet gets when this one is used up: a fixed amount, and a share of what its levels
  /// took.
  std::int64_t getOwnerExp() const;

  /// {level, exp, lock}; lock 0 means in use.
  void sync(const Value& piece);

 private:
  World& _world;
  std::string _id, _configId;
  RowOf<"SignetPiece"> _config;
  int _level = 0;
  std::int64_t _exp = 0;
  std::optional<bool> _inUse;
  SkillEffect _effect;
};

}  // namespace qel
