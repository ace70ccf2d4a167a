// Looks, gift codes, gift boxes, complaints.
#include "protocol/setting.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "common/Digest.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "server/core/Goods.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/setting/GiftCodes.h"

namespace qel {
namespace {

using namespace protocol::setting;
namespace codes = protocol::develop;

constexpr std::size_t kMostComplaints = 20, kLongestComplaint = 500;
// Wrong gift codes in a day. Codes are short words, and with enough tries somebody would find them.
constexpr int kWrongCodesADay = 20;
constexpr const char* kWrongCodes = "wrongGiftCodes";

/// The code in capital letters, however it was typed: " lamp light" is LAMPLIGHT, also in the wide letters of a
/// Japanese keyboard.
std::string plainCode(std::string_view typed) {
  std::string code;
  for (std::size_t at = 0; at < typed.size();) {
    const char32_t letter = toHalfWidth(nextCharacter(typed, at));
    if (letter < 0x80 && std::isalnum(static_cast<int>(letter)))
      code += static_cast<char>(std::toupper(static_cast<int>(letter)));
  }
  return code;
}

Value outcome(CodeStatus status) {
  return Value::map({{"status", static_cast<int>(status)}, {"rewards", Value::list()}});
}

/// {hash of the code: {Rewards, Frame, Until}}, made by `printf LAMPLIGHT | sha256sum`. Short words are guessed in
/// seconds by whoever has their hashes, so clients are delivered without data/server.
const Value& giftCodes() {
  static const Value codes = parseJson(readFile(dataPath("server/GiftCode.json")).value_or("{}")).value;
  return codes;
}

Value redeem(PlayerData& player, std::string_view typed) {
  const std::string code = plainCode(typed);
  const Value& row = giftCodes()[sha256(code)];
  if (code.empty() || !row.isMap()) return outcome(kCodeUnknown);
  if (hasUsedCode(player, code)) return outcome(kCodeUsed);
  const std::string until = row["Until"].text();
  const auto& time = player.world().get<TimeUtil>();
  if (!until.empty() && time.now() > time.remoteTime(TimeUtil::parseDateTime(until))) return outcome(kCodePassed);

  Value& used = player.secret(kUsedCodes);
  if (!used.isMap()) used = Value::map();
  used.set(code, 1);
  Value good = outcome(kCodeGood);
  good.set("rewards", give(player, row["Rewards"]));
  const Value frame = Value::map({{"type", static_cast<int>(RewardType::kHeadFrame)}, {"code", row["Frame"]}});
  if (!give(player, Value::list({frame})).empty()) good.set("frameId", row["Frame"]);
  return good;
}

AnswerTo<OpenedBox> openGiftBox(PlayerData& player, const GiftBox& asked) {
  const Value rewards = player.world().config().constant("Setting_GiftBoxes")[asked.mythGiftId];
  if (rewards.isNull()) return codes::kBadRequest;
  const std::string path = codes::kPlayer + "bonusRewardInfo.giftedId." + asked.mythGiftId;
  if (!player.at(path).isNull()) return codes::kAlreadyDone;
  player.set(path, 1);
  return OpenedBox{give(player, rewards)};
}

/// Stores a complaint. Only the newest ones are kept; whoever runs the server reads them in its database.
int complain(PlayerData& player, const Complaint& asked) {
  if (asked.question.empty() || utf8Length(asked.question) > kLongestComplaint) return codes::kBadRequest;
  Value& all = player.secret("complaints");
  Value kept = Value::list();
  const std::size_t first = all.size() >= kMostComplaints ? all.size() - kMostComplaints + 1 : 0;
  for (std::size_t i = first; i < all.size(); ++i) kept.push(all.at(i));
  kept.push(Value::map({{"time", player.world().serverMillis()}, {"text", asked.question}}));
  all = kept;
  return 0;
}

}  // namespace

namespace features {

void setting(Server& server) {
  // Read at the start, because a first reading that fails later would leave the server without codes until its next
  // start.
  giftCodes();
  server.handle(kChangeHeadImg, [](PlayerData& player, const Head& asked) -> int {
    if (!PlayerLooks(player.world()).mayWearHead(asked.headImg)) return codes::kLocked;
    player.set(codes::kPlayer + "headImg", asked.headImg);
    return 0;
  });
  server.handle(kChangeHeadFrame, [](PlayerData& player, const HeadFrame& asked) -> int {
    if (!PlayerLooks(player.world()).mayWearFrame(asked.headFrame)) return codes::kLocked;
    player.set(codes::kPlayer + "headFrame", asked.headFrame);
    return 0;
  });
  server.handle(kChangeBackground, [](PlayerData& player, const HomeScreen& asked) -> int {
    if (!PlayerLooks(player.world()).mayUseBackground(asked.playerBackground)) return codes::kLocked;
    player.set(codes::kPlayer + "playerBackground", asked.playerBackground);
    return 0;
  });
  server.handle(kExchangeCode, [](PlayerData& player, const GiftCode& asked) -> int {
    const std::int64_t wrong = std::as_const(player).secret(kWrongCodes).integer();
    if (wrong >= kWrongCodesADay) return codes::kNoTimesLeft;
    const Value answer = redeem(player, asked.content);
    if (answer["status"].integer() == kCodeUnknown) player.secret(kWrongCodes) = wrong + 1;
    player.push(kPushCodeOutcome, answer);
    return 0;
  });
  server.onNewDay([](PlayerData& player) {
    if (std::as_const(player).secret(kWrongCodes).present()) player.secret(kWrongCodes) = 0;
  });
  server.get<DebugOperations>().add(142, [](PlayerData& player, const Value&) -> std::string {
    for (const std::string& id : player.world().config().getKeysOfTable("HomeBackground"))
      player.set(codes::kPlayer + "hasPlayerBackground." + id, 1);
    return {};
  });
  server.handle(kOpenGiftBox, openGiftBox);
  server.handle(kBugFeedback, complain);
}

}  // namespace features
}  // namespace qel
