/*
 * Tells from an attribute's name how its numbers are read, ordered and shown. The two lists below
 * are the shared base: being in kPlain separates plain numbers from shares, and the position in
 * either list gives the order on screens. changeBaseAttrType joins the plain and the share form of
 * attack, defence and health.
 */
#include "qel/gameplay/develop/model/effect/AttrType.h"

#include <algorithm>

#include "common/AmountText.h"
#include "common/Number.h"
#include "config/Strings.h"

namespace qel {
namespace {

// Attributes that are numbers, and those that are shares of 1, which players read in percent. Screens list them in this
// order.
constexpr std::string_view kPlain[] = {"ATK", "DEF", "HP", "ATKDEC", "DEFDEC", "HURTVAL", "CUREVAL"};
// This list only serves the order. A share missing from it is still shown in percent, but sorts
// last.
constexpr std::string_view kFractions[] = {"ATK_RATE",   "DEF_RATE",   "HP_RATE",      "HURTRATE",   "UNHURTRATE",
                                           "CRITRATE",   "UNCRITRATE", "CRITSTRG",     "BLOCKRATE",  "UNBLOCKRATE",
                                           "BLOCKSTRG",  "EFFECTRATE", "UNEFFECTRATE", "EFFECTSTRG", "BECUREDRATE",
                                           "ABSORPTION", "REFLECTION"};

}  // namespace

bool HeroAttrTypeConfig::isAttrBaseType(std::string_view type) {
  const std::string_view base = changeBaseAttrType(type);
  return base == HeroAttributeType::kAttack || base == HeroAttributeType::kDefense || base == HeroAttributeType::kHp;
}

bool HeroAttrTypeConfig::isAttrPercentageType(std::string_view type) {
  // Whatever isn't in kPlain is a fraction, unknown types included, so a new plain attribute has
  // to be added there.
  return std::find(std::begin(kPlain), std::end(kPlain), type) == std::end(kPlain);
}

// Other types return the caller's own view, so the text behind it must outlive the result.
std::string_view HeroAttrTypeConfig::changeBaseAttrType(std::string_view type) {
  if (type == "ATK_RATE") return HeroAttributeType::kAttack;
  if (type == "DEF_RATE") return HeroAttributeType::kDefense;
  if (type == "HP_RATE") return HeroAttributeType::kHp;
  return type;
}

int HeroAttrTypeConfig::getAttributeOrderType(std::string_view type) {
  const auto plain = std::find(std::begin(kPlain), std::end(kPlain), type);
  // Plain types get 1 to 7 and shares 100 to 116, so plain ones come first. An unknown type gets
  // 117.
  if (plain != std::end(kPlain)) return static_cast<int>(plain - std::begin(kPlain)) + 1;
  return static_cast<int>(std::find(std::begin(kFractions), std::end(kFractions), type) - std::begin(kFractions)) + 100;
}

std::string HeroAttrTypeConfig::getAttName(const Strings& strings, std::string_view type) {
  return strings.get("Attr_" + std::string(type));
}

std::string HeroAttrTypeConfig::changePercentAttrNumStr(std::string_view type, double number) {
  if (!isAttPercentType(type)) return amountText(static_cast<std::int64_t>(floorFixed(number)));
  // Scaling by 10000 before rounding down keeps two decimals of the percentage: 0.12345 becomes
  // 1234, then "12.34%".
  return numberText(floorFixed(number * 10000) / 100) + "%";
}

HeroAttrTypeConfig::Shown HeroAttrTypeConfig::changeAttrForShow(const Strings& strings, std::string_view type,
                                                                double number) {
  return {getAttName(strings, type), changePercentAttrNumStr(type, number)};
}

}  // namespace qel
