/*
 * Sends shares to the chat's server and replays shared fights. Both methods only ask ChatService
 * and act once the answer has come.
 */
#include "qel/battle/view/api.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/service/ChatService.h"

namespace qel {

using namespace protocol::chat;

void ChatShareSystem::chatShare(const Value& object, ChatTabType tab, MessageType type) {
  // A tab other than kUnion shares with the whole world.
  get<ChatService>().ask(kShare,
                         {.roomType = tab == ChatTabType::kUnion ? ChatRoomType::kUnion : ChatRoomType::kWorld,
                          .type = static_cast<int>(type),
                          .object = object},
                         [this](const Nothing&) { showTip(text("ChatShare_Done")); });
}

void ChatShareSystem::requestReport(std::int64_t message) {
  get<ChatService>().ask(kSharedReport, {.id = message}, [this, message](const Records& fight) {
    // The route back carries the message's id, so the chat opens again where the replay was
    // started.
    watchBattle(client(), fight.records, {.back = Route::to(kChatMainView, {.message = message})});
  });
}

}  // namespace qel
