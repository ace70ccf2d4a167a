/*
 * Turns a letter's custom data into values for its placeholders, and words its remaining time.
 * getRealContent() fills a TextTemplate with the result of params(), which finds names through
 * config tables and text keys. Nothing is kept between calls; config, strings and the player come
 * from the world.
 */
#include "qel/gameplay/mailbox/model/MailText.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "legs/World.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {
namespace {

/// An id in a letter's custom data, and where the name for it is.
struct Name {
  const char* key;
  const char* placeholder;
  const char* table;
  const char* field;
};
// `activityId` and `mysteryShopId` fill the same placeholder, so in a letter with both, the later
// row wins.
constexpr Name kNames[] = {
    {"heroId", "heroName", "HeroBase", "Name"},
    {"activityId", "activity", "Activity", "Title"},
    {"mysteryShopId", "activity", "MysteryShop", "Title"},
    {"mcId", "Mcard", "MonthCard", "Name"},
    {"mapId", "mapName", "MythMap", "Title"},
    {"pointId", "clubStageName", "ClubStagePoint", "Name"},
    {"themeId", "themeName", "ClubArenaTheme", "Name"},
    {"seasonId", "seasonName", "GBCSeason", "Name"},
    {"phaseId", "phase", "GBCPhase", "Name"},
    {"stage", "rank1", "CrossArenaRank", "Name"},
};

}  // namespace

std::string MailText::getExpireTimeStr(double seconds) const {
  const Strings& strings = _world.strings();
  std::string time;
  if (seconds <= 0) {
    time = strings.get("Mail_UI8");
  } else {
    // 90061 seconds give 1 day, 1 hour and 1 minute: the remainders keep hours below 24 and
    // minutes below 60.
    const auto all = static_cast<std::int64_t>(floorFixed(seconds));
    const std::int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60;
    // Each step hands on the text so far as `str`, so the largest unit has to come first. Units
    // that are 0 are left out.
    if (days > 0) time = strings.get("Mail_Time_5", Value::map({{"str", time}, {"day", days}}));
    if (hours > 0) time = strings.get("Mail_Time_6", Value::map({{"str", time}, {"hour", hours}}));
    // Leftover seconds alone still show as a minute: for 30 seconds `minutes` is 0, the remainder
    // is 30, and max() lifts the 0 to 1. Exactly 3600 seconds add no minutes.
    if (minutes > 0 || all % 60 > 0)
      time = strings.get("Mail_Time_7", Value::map({{"str", time}, {"min", std::max<std::int64_t>(minutes, 1)}}));
  }
  return strings.get("Mail_UI7", Value::map({{"time", time}}));
}

Value MailText::params(const Value& customData) const {
  ConfigReader& config = _world.config();
  const Strings& strings = _world.strings();
  Value params = customData.isMap() ? customData : Value::map();
  for (const Name& name : kNames) {
    const Value& id = customData[name.key];
    if (!id.present()) continue;
    // The table holds a text key and not the name itself, hence the second lookup in `strings`.
    const std::string key = config.getDataByNameIdAndKey(name.table, id.text(), name.field).text();
    // Without a name, the text shows the id.
    params.set(name.placeholder, key.empty() ? id.text() : strings.get(key));
  }
  // Camps have other names in seasons with several servers.
  if (customData.has("groupId")) {
    const auto mode =
        customData["isSingle"].boolean() ? CampWarGameModeType::kCampMode : CampWarGameModeType::kServerMode;
    params.set("groupName", strings.get(campWarCampName(mode, customData["groupId"].text())));
  }
  // This is a second text for the same `pointId`, beside `clubStageName` from the loop. The
  // season's own entry goes before the constant.
  if (const std::string point = customData["pointId"].text(); !point.empty() && customData.has("seasonConfigId")) {
    // A season may have a name of its own for a seat.
    const Value& own = config.row<"GBCSeason">(customData["seasonConfigId"].text())["PointName"][point];
    params.set("AreaName", strings.get((own.present() ? own : config.constant("GB_PointName")[point]).text()));
  }
  // Replaces a `name` from the custom data when the letter is about the player himself.
  if (customData.has("rid") && customData["rid"].view() == _world.get<Player>().getRid())
    params.set("name", strings.get("Rank_You"));
  // The loop has set `rank1` to the name of the stage; `rank2` is the plain value from the data.
  if (customData.has("stage")) params.set("rank2", customData["rankInStage"]);
  return params;
}

std::string MailText::getRealContent(std::string_view content, const Value& customData) const {
  return TextTemplate(std::string(content)).stringify(params(customData));
}

}  // namespace qel
