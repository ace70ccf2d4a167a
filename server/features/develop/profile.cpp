// Name and slogan.
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// Letters as players count them; -1 for what is no text.
int lettersOf(std::string_view text) {
  int letters = 0;
  for (std::size_t i = 0; i < text.size(); ++letters) {
    const auto first = static_cast<unsigned char>(text[i]);
    const std::size_t bytes = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC2 ? 2 : 0;
    if (first < 0x20 || first == 0x7F || bytes == 0 || i + bytes > text.size()) return -1;
    for (std::size_t next = 1; next < bytes; ++next)
      if ((static_cast<unsigned char>(text[i + next]) & 0xC0) != 0x80) return -1;
    i += bytes;
  }
  return letters;
}

std::string refusedName(Server& server, PlayerData& player, const std::string& name) {
  const Value& length = player.world().config().constant("Player_NameLength");
  const int letters = lettersOf(name);
  if (letters < 0 || name.find_first_of("<>${}|\\") != std::string::npos || name.front() == ' ' || name.back() == ' ')
    return "Name_Bad";
  if (letters < length.at(0).integer()) return "Name_TooShort";
  if (letters > length.at(1).integer()) return "Name_TooLong";
  for (const std::string& rid : server.roleIds())
    if (rid != player.roleId())
      if (PlayerData* other = server.player(rid); other && other->at(kPlayer + "nickname").text() == name)
        return "Name_Taken";
  return {};
}

/// {nickname} -> {} or {errorCode: text key}. The first change is free.
Answer rename(Server& server, Request request) {
  World& world = request.player.world();
  const std::string name = request.params["nickname"].text();
  if (name.empty()) return Value::map({{"errorCode", "Name_TooShort"}});
  if (const std::string refused = refusedName(server, request.player, name); !refused.empty())
    return Value::map({{"errorCode", refused}});
  const int changes = world.get<Bag>().getTimes(TimeRecordType::kChangeName);
  const bool free = changes < world.config().constant("PlayerChangeNameFreeTimes").integer();
  const std::int64_t price = free ? 0 : world.config().constant("Player_RenamePrice").integer();
  if (const int code = spend(request.player, {{std::string(CurrencyIdKind::kDiamond), price}}))
    return Answer::refuse(code);
  request.player.set(kPlayer + "nickname", name);
  request.player.add(kPlayer + "timeRecord." + std::string(TimeRecordType::kChangeName) + ".time", 1);
  return Value::map();
}

}  // namespace

void profile(Server& server) {
  server.handle(kChangePlayerName, [&server](Request request) { return rename(server, request); });
  server.handle(kChangePlayerSlogan, [](Request request) {
    const std::string slogan = request.params["slogan"].text();
    const int letters = lettersOf(slogan);
    if (letters < 0 || letters > request.player.world().config().constant("Player_SloganLength").integer())
      return Answer::refuse(kBadRequest);
    request.player.set(kPlayer + "slogan", slogan);
    return Answer();
  });
}

}  // namespace qel::develop
