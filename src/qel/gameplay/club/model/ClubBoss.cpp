/*
 * Merges the server's partial updates into the stored state of the boss and the race. Fields that
 * an update lacks keep their value, and ids are added to the sets, except for the taken rewards,
 * which are replaced as a whole. initSync starts a new picture by clearing first and then going
 * through the same sync.
 */
#include "qel/gameplay/club/model/ClubBoss.h"

#include "common/Fields.h"

namespace qel {
namespace {

/// Reads the fields that `data` has; false counts as absent.
template <class T>
void merge(T& into, const Value& data) {
  Value present = Value::map();
  // Copies only present values, so {hpPct: 4100, buff: false} changes the health and leaves the
  // old buff.
  for (const auto& [key, value] : data.members())
    if (value.present()) present.set(key, value);
  fields::Reader reader{present};
  into.fields(reader);
}

void addTo(ClubBoss::Ids& ids, const Value& list) {
  for (const Value& id : list.items()) ids.insert(id.text());
}

}  // namespace

void ClubBossPkClubInfo::sync(const Value& data) {
  merge(*this, data);
  // Players are merged by rank, and entries without a rank above 0 are skipped. Ranks that the
  // update doesn't name stay.
  for (const Value& one : data["topPlayers"].items())
    if (const auto rank = one["rank"].asInt(); rank > 0) merge(topPlayers[rank], one);
}

void ClubBossPkInfo::sync(const Value& data) {
  // Asks with contains because false is an answer here too and has to reset the flag.
  if (data.contains("firstPoint")) firstPoint = data["firstPoint"].present();
  rivalPkInfo.sync(data["rivalPkInfo"]);
  selfPkInfo.sync(data["selfPkInfo"]);
  if (data.has("top")) top = true;
  if (data.has("pkPointId")) pkPointId = data["pkPointId"].text();
}

void ClubBoss::initMember() {
  // The fresh point has an empty id and hpPct -1, which stands for unknown health.
  currPoint = {};
  passedPoints.clear();
  pointDamageView.clear();
  pkInfo.clear();
}

void ClubBoss::initSync(const Value& data) {
  initMember();
  sync(data);
}

void ClubBoss::sync(const Value& data) {
  if (data.has("redPointHide")) redPointHide = data["redPointHide"].asInt();
  merge(currPoint, data["currPoint"]);
  addTo(passedPoints, data["passedPoints"]);
  const Value& damage = data["pointDamageView"];
  // A list has no keys, so its first entry is stored under "1", its second under "2". A map keeps
  // its own keys in the loop below.
  for (std::size_t i = 0; damage.isList() && i < damage.size(); ++i)
    pointDamageView[std::to_string(i + 1)] = readFields<Damage>(damage.at(i));
  for (const auto& [key, one] : damage.members()) pointDamageView[std::string(key)] = readFields<Damage>(one);
  if (data.has("pkInfo")) pkInfo.sync(data["pkInfo"]);
  if (data.has("likeTimes")) likeTimes = data["likeTimes"].asInt();
  addTo(likedIds, data["likedIds"]);
  // Only the keys count; the values beside them are ignored.
  for (const auto& [point, met] : data["fought"].members()) fought.emplace(point);
  merge(challengeTimes, data["challengeTimes"]);
  if (data.has("monthStartTime")) monthStartTime = data["monthStartTime"].integer();
  if (data.has("roundStartTime")) roundStartTime = data["roundStartTime"].integer();
  // The lists of taken rewards always come complete.
  if (data.has("rewardTaken")) {
    rewardTaken.clear();
    addTo(rewardTaken, data["rewardTaken"]);
  }
  if (data.has("firstPassRewardTaken")) {
    firstPassRewardTaken.clear();
    addTo(firstPassRewardTaken, data["firstPassRewardTaken"]);
  }
}

}  // namespace qel
