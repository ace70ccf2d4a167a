#include "qel/gameplay/develop/model/sect/SectList.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {
namespace {

// Every level of the book makes the school's poses a little better.
constexpr double kBuffPerCatalogLevel = 0.02;

}  // namespace

Sect::Sect(World& from, std::string sectId)
    : world(from),
      id(std::move(sectId)),
      config(from.config().requireRecordById("SectMain", id)),
      catalog(from, from.config().getRecordById("SectCatalog", id + "_C")) {
  for (const Value& posture : config["Posture"].items())
    postures.push_back(std::make_unique<SectPosture>(from, posture.text(), static_cast<int>(postures.size()) + 1));
}

std::string Sect::getName() const { return world.strings().get(config["Name"].text()); }

SectList::SectList(World& world) {
  for (const std::string& id : world.config().getKeysOfTable("SectMain"))
    _sects.push_back(std::make_unique<Sect>(world, id));
  _synced = world.get<PlayerSync>().onChange("develop.sectInfo", [this](const Value& info) { sync(info); });
}

void SectList::sync(const Value& sectInfo) {
  for (const auto& sect : _sects) {
    const Value& data = sectInfo["sects"][sect->id];
    if (data.isNull()) continue;
    const int levelBefore = sect->catalog.getLevel();
    if (data.has("catalog")) sect->catalog.sync(data["catalog"]);
    const bool newBuff = sect->catalog.getLevel() != levelBefore;
    for (const auto& posture : sect->postures) {
      const Value& change = data["postures"][posture->getId()];
      if (change.isNull() && !(newBuff && posture->getShow())) continue;
      _hasNew |= !posture->getShow();
      posture->sync(change, sect->catalog.getLevel() * kBuffPerCatalogLevel);
    }
  }
}

Sect* SectList::getSectById(std::string_view sectId) const {
  for (const auto& sect : _sects)
    if (sect->id == sectId) return sect.get();
  return nullptr;
}

SectPosture* SectList::getPostureById(std::string_view postureId) const {
  for (const auto& sect : _sects)
    for (const auto& posture : sect->postures)
      if (posture->getId() == postureId) return posture.get();
  return nullptr;
}

}  // namespace qel
