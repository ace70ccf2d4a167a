/*
 * Starts the chat system and its strips on a client, then registers the chat views one after
 * another. Each registration ties a mediator type to a view id and a layout path, and most also
 * pass values in the shape that the mediator takes. The hero data is built once as a nested value
 * and feeds two of the views, so a change to it shows in both.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/view/ChatMainMediator.h"
#include "qel/gameplay/chat/view/ChatReportPlayerMediator.h"
#include "qel/gameplay/chat/view/ChatStrips.h"
#include "qel/gameplay/chat/view/ChatTalkMediator.h"
#include "qel/gameplay/chat/view/ChooseChannelMediator.h"
#include "qel/gameplay/chat/view/DateBattlePopMediator.h"
#include "qel/gameplay/chat/view/DateBattleReportResultMediator.h"
#include "qel/gameplay/chat/view/HeroRelationChatMediator.h"
#include "qel/gameplay/chat/view/HeroShareShowMediator.h"
#include "qel/gameplay/chat/view/OpenRedPocketMediator.h"
#include "qel/gameplay/chat/view/RelationInfoTipMediator.h"
#include "qel/gameplay/chat/view/SendRedPocketMediator.h"

namespace qel::features {

void chat(Client& client) {
  client.startWith<ChatSystem>();
  client.startWith<ChatStrips>();
  auto& views = client.views();
  // The call to add() hands back the registration, so the unlock key is set on it directly. Only
  // this view and the talk view get one here; the others keep whatever add() gives them.
  views.add<ChatMainMediator>(kChatMainView, "asset/ui/ChatMainView.csb").unlock = "Chat_System";
  views.add<ChatTalkMediator>(kChatTalkView, "asset/ui/ChatTalkView.csb", {.rid = "2_1", .nickname = "GrandFox"})
      .unlock = "Chat_System";
  // The rules come from the same map that sets up filter channels, so the view starts with world
  // and union on, camp and system off. at() throws if the map has no entry for this id, so the
  // entry must stay there.
  views.add<ChooseChannelMediator>(kChooseChannelView, "asset/ui/ChooseChannelView.csb",
                                   {filterRulesMap().at(ChannelId::kHomeFilter), ChannelId::kHomeFilter});
  views.add<OpenRedPocketMediator>(kOpenRedPocketView, "asset/ui/RedPocketView.csb", {1});
  views.add<SendRedPocketMediator>(kSendRedPocketView, "asset/ui/SendRedPocketView.csb", {"IM_RedPocketWorld"});
  views.add<DateBattlePopMediator>(kDateBattlePopView, "asset/ui/DateBattlePopView.csb");
  views.add<DateBattleReportResultMediator>(kDateBattleReportResultView, "asset/ui/DateBattleReportResultView.csb",
                                            {.names = {"MidnightTea", "StormySugar"}, .won = true});
  views.add<ChatReportPlayerMediator>(kChatReportPlayerView, "asset/ui/ChatReportPlayerView.csb",
                                      {.id = "1_1", .content = "Your hat is silly."});
  // The relations stand in falling order of level (3, 2, 1, 0), not in order of id, and the one
  // with level 0 is also the one with lock 1. Keep level and lock in step when changing them.
  const Value hero =
      Value::map({{"heroId", "H009"},
                  {"heroType", "GANK"},
                  {"combat", 4210},
                  {"star", 4},
                  {"level", 31},
                  {"quality", 14},
                  {"soulMap", Value::map({{"1", Value::map({{"id", "H009_Soul"}, {"level", 3}})},
                                          {"2", Value::map({{"id", "1001"}, {"level", 12}})},
                                          {"3", Value::map({{"id", "1005"}, {"level", 8}})},
                                          {"4", Value::map({{"id", "1009"}, {"level", 5}})}})},
                  {"potential", Value::map({{"index", 1}, {"id", "H009_PT1"}, {"level", 3}})},
                  {"relations", Value::list({Value::map({{"id", "H009_R4"}, {"level", 3}, {"lock", 0}}),
                                             Value::map({{"id", "H009_R1"}, {"level", 2}, {"lock", 0}}),
                                             Value::map({{"id", "H009_R2"}, {"level", 1}, {"lock", 0}}),
                                             Value::map({{"id", "H009_R3"}, {"level", 0}, {"lock", 1}})})},
                  {"playerInfo", Value::map({{"nickname", "Hazel"}, {"headImg", "P009"}, {"level", 31}})}});
  views.add<HeroShareShowMediator>(kHeroShareShowView, "asset/ui/HeroShareShowView.csb", {hero});
  // Id and level match the second entry of the hero's relations above, H009_R1 at level 2.
  views.add<RelationInfoTipMediator>(kRelationInfoTipView, "asset/ui/RelationInfoTipView.csb", {"H009_R1", 2});
  // Reuses the relations of the hero above, but the keys differ from his: the hero's id is under
  // "id" instead of "heroId", and the name is under "nickName" instead of "nickname".
  views.add<HeroRelationChatMediator>(
      kHeroRelationChatView, "asset/ui/HeroRelationChatView.csb",
      {Value::map({{"viewData", Value::map({{"nickName", "Hazel"},
                                            {"relations", hero["relations"]},
                                            {"hero", Value::map({{"id", "H009"}, {"star", 4}, {"level", 31}})}})}})});
}

}  // namespace qel::features
