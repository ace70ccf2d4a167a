#include <set>

#include "TestServer.h"
#include "common/Log.h"
#include "protocol/activity.h"
#include "protocol/adventure.h"
#include "protocol/arena.h"
#include "protocol/artifact.h"
#include "protocol/chat.h"
#include "protocol/collection.h"
#include "protocol/crossarena.h"
#include "protocol/develop.h"
#include "protocol/eventpoints.h"
#include "protocol/friends.h"
#include "protocol/mailbox.h"
#include "protocol/playerinfo.h"
#include "protocol/popup.h"
#include "protocol/practice.h"
#include "protocol/rank.h"
#include "protocol/recharge.h"
#include "protocol/setting.h"
#include "protocol/share.h"
#include "protocol/shop.h"
#include "protocol/spstage.h"
#include "protocol/supply.h"
#include "protocol/task.h"
#include "protocol/teambattle.h"
#include "server/core/Mail.h"
#include "support/Hostile.h"

namespace qel {
namespace {

using namespace protocol::develop;
using namespace protocol::eventpoints;
using namespace protocol::practice;
using namespace protocol::stage;
using namespace protocol::setting;

/// One sensible request of each kind, for the player below. Whoever adds a request adds it here, and it is attacked
/// like all others.
const std::map<int, const char*> kHonest = {
    {kRequestGetCustomData, "{}"},
    {kRequestSaveCustomData, R"({"data": {"seen": 1}})"},
    {kRequestDeleteCustomData, R"({"keys": ["seen"]})"},

    {kBuySkillPoint, "{}"},
    {kHeroStarUp, R"({"heroId": "H002"})"},
    {kNewHeroStarUp, R"({"heroId": "H002"})"},
    {kHeroLvlUp, R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa2", "amount": 3}]})"},
    {kUseCommonExpItems, R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa2", "amount": 3}]})"},
    {kUseSpExpItems, R"({"heroId": "H002", "items": [{"itemId": "IM_CocoaSP1", "amount": 3}]})"},
    {kHeroEvolutionUp, R"({"heroId": "H002"})"},
    {kHeroSkillUp, R"({"heroId": "H002", "slotId": "Unique", "upTimes": 2})"},
    {kUnLockHeroSkill, R"({"heroId": "H002", "slotId": "Passive1"})"},
    {kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 5})"},
    {kHeroVelarSkillUp, R"({"heroId": "H002"})"},
    {kUpInnerAttributePoint, R"({"heroId": "H002", "index": 1})"},
    {kUpInnerAttribute, R"({"heroId": "H012"})"},
    {kDebrisChange, R"({"itemId": "IM_FH002", "amount": 3})"},
    {kHeroStarLockItems, R"({"items": ["IM_FAll11"]})"},
    {kStarUpLock, R"({"items": ["IM_FAll11"]})"},
    {kShareHeroRelation, R"({"heroId": "H002"})"},
    {kFindHeroRelationShare, R"({"shareId": "2_1|H002"})"},
    {kHeroesRank, "{}"},

    {kSoulUnlock, R"({"heroId": "H012", "slotId": "H012_SS1"})"},
    {kAwakenHeroSoulSlot, R"({"heroId": "H012", "slotId": "H012_SS1"})"},
    {kSoulUpByItem, R"({"heroId": "H002", "slotId": "H002_SS2"})"},
    {kSoulUpByDiamond, R"({"heroId": "H002", "slotId": "H002_SS2"})"},
    {kGetHeroSoul, R"({"soulId": "1003"})"},
    {kUpHeroSoul, R"({"soulId": "1001"})"},
    {kPutHeroSoul, R"({"heroId": "H012", "slotId": "H012_SS3", "soulId": "1001"})"},
    {kDownHeroSoul, R"({"heroId": "H002", "slotId": "H002_SS2", "soulId": "1002"})"},
    {kDownAndPutHeroSoul,
     R"({"fromHeroId": "H002", "fromSlotId": "H002_SS2", "heroId": "H012", "slotId": "H012_SS3", "soulId": "1002"})"},
    {kHeroSoulCompare,
     R"({"soulId": "1101", "costList": {"Item1": ["1006"], "Item2": ["1001", "IM_FSoul1002", "IM_FSoul1003"]}})"},
    {kCompareHeroSoulItem,
     R"({"soulId": "1101", "costList": {"Item1": ["1006"], "Item2": ["IM_FSoul1001", "IM_FSoul1001", "IM_FSoul1003"]}})"},
    {kSoulFreeRebirth, R"({"soulId": "1001"})"},
    {kSoulCostRebirth, R"({"soulId": "1001"})"},

    {kHeroExpReborn, R"({"heroId": "H002"})"},
    {kHeroQualityReborn, R"({"heroId": "H002"})"},
    {kHeroSkillReborn, R"({"heroId": "H002"})"},
    {kEquipQualityReborn, R"({"heroId": "H002"})"},
    {kEquipStarReborn, R"({"heroId": "H002", "equipType": 1})"},

    {kUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E3"})"},
    {kOnceUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E3"})"},
    {kUpEquipQuality, R"({"heroId": "H002", "equipId": "H002_E1"})"},
    {kUpEquipQualityByDimond, R"({"heroId": "H002", "equipId": "H002_E1"})"},
    {kUpEquipStar, R"({"heroId": "H002", "equipId": "H002_E1"})"},
    {kFadteEquipStar, R"({"heroId": "H002", "equipId": "H002_E1"})"},
    {kRelationUnlock, R"({"heroId": "H002", "relationId": "H002_R1"})"},
    {kRelationLvlUp, R"({"heroId": "H002", "relationId": "H002_R1"})"},
    {kEquipRefine, R"({"heroId": "H002", "equipId": "H002_E1", "special": true, "locks": ["HER_E1_R_2"]})"},
    {kEquipRefineSave, R"({"heroId": "H002", "equipId": "H002_E1"})"},
    {kEquipRefineUpLimit, R"({"heroId": "H014", "equipId": "H014_E1"})"},
    {kEquipRefineUpLimitSave, R"({"heroId": "H002", "equipId": "H002_E1"})"},
    {kClearEquipRefineLimit, R"({"heroId": "H002", "equipId": "H002_E1"})"},

    {kUnLockHeritage, R"({"hallId": "Hall002"})"},
    {kUnLockHeritageHero, R"({"hallId": "Hall001", "slotId": "Hall001_S1", "heritageId": "Heritage_H002"})"},
    {kChangeHeritageHero, R"({"hallId": "Hall001", "slotId": "Hall001_S1", "heritageId": "Heritage_H002"})"},
    {kUnLockHeritageSkill, R"({"hallId": "Hall001"})"},
    {kUpHeritageSkill, R"({"hallId": "Hall001"})"},
    {kGetHeritageTask, "{}"},
    {kGetHeritageMaxTask, "{}"},
    {kPotentialStart, R"({"heroId": "H014", "index": 1})"},
    {kPotentialUp, R"({"heroId": "H012", "index": 1})"},
    {kPotentialBreak, R"({"heroId": "H002", "index": 2})"},
    {kPotentialCancelSkill, R"({"heroId": "H002", "index": 1})"},
    {kUpSectCatalog, R"({"sectId": "Sect_3"})"},
    {kUpSectPosture, R"({"postureId": "Sect_3_P1"})"},
    {kEndSectCd, R"({"id": "Sect_4"})"},
    {kPutSignet, R"({"signetId": "SectSignet_1", "index": 1, "pieceId": "2"})"},
    {kUpSignet, R"({"pieceId": "2", "cost": ["1", "3"]})"},

    {kEmbattle, R"({"teamId": "MAIN", "team": {"waves": [{"1": "H002", "2": "H012"}], "sub": {}}})"},
    {kAutoEmbattle, R"({"teamId": "MAIN"})"},
    {kChangePlayerName, R"({"nickname": "TarvikII"})"},
    {kChangePlayerSlogan, R"({"slogan": "Ticket first."})"},
    {kUseItem, R"({"itemId": "IM_BoxSnippetR", "amount": 2, "index": 2})"},
    {kSellItem, R"({"itemId": "IM_Cocoa2", "amount": 3})"},
    {kComposeItem, R"({"itemId": "IM_FH002_E3", "amount": 2})"},
    {kComposeHero, R"({"itemId": "IM_FH224"})"},
    {kDecombineSoulItem, R"({"itemId": "IM_FSoul1001", "amount": 3})"},
    {kTransferSoulEssence, R"({"itemId": "IM_FSoul1001", "amount": 3})"},
    {kBuyEnergy, "{}"},
    {kBuyGold, R"({"times": 2})"},
    {kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 3})"},
    {kBuyRareFood, R"({"itemId": "IM_Food03", "amount": 3})"},
    {kChangeSuperDebris, R"({"amount": 3})"},
    {kRecruit, R"({"poolId": "HeroDiamondTen"})"},
    {kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})"},
    {kOpenRecruitBox, R"({"times": 5})"},

    {kGetAllStages, "{}"},
    {kEnterStage, R"({"pointId": "M01P02"})"},
    {kFinishStage, R"({"pointId": "M01P02", "battle": 0, "resultData": {"result": 1, "opData": []}})"},
    {kLeaveStage, "{}"},
    {kWipeStage, R"({"pointId": "M01P02", "wipeTimes": 2, "targetItem": "IR_Gold", "targetNum": 5})"},
    {kObtainStarReward, R"({"mapId": "M01", "stars": 8})"},
    {kObtainBoxReward, R"({"pointId": "M01P04"})"},
    {kRunBox, R"({"pointId": "M01P05"})"},
    {kResetStageTimes, R"({"pointId": "E01P01"})"},
    {kGetBadgeReward, R"({"badgeId": "Badge_Ticket"})"},
    {kEnterHardStage, R"({"pointId": "H01P01", "selectIndex": 2})"},
    {kFinishHardStage, R"({"pointId": "H01P01", "battle": 0, "resultData": {"result": 1, "opData": []}})"},
    {kLeaveHardStage, "{}"},
    {protocol::rank::kStageRankReport, R"({"rid": "n1_1", "pointId": "H01P01", "teamId": "sunTeam"})"},
    {protocol::chat::kHistory, R"({"since": 0})"},
    {protocol::chat::kPrivate, R"({"since": 0})"},
    {protocol::chat::kSay, R"({"roomType": 8, "roomId": "", "content": "Good evening"})"},
    {protocol::chat::kRead, R"({"roomType": 8, "roomId": "", "id": 1})"},
    {protocol::chat::kShare, R"({"roomType": 8, "type": 8, "object": {"heroId": "H002"}})"},
    {protocol::chat::kSharedReport, R"({"id": 1})"},
    {protocol::chat::kSendDate, R"({"roomType": 8, "roomId": "", "message": {"content": "Who dares?"}})"},
    {protocol::chat::kCancelDate, R"({"id": 1})"},
    {protocol::chat::kTakeDate, R"({"id": 1})"},
    {protocol::chat::kDateReport, R"({"id": 1})"},
    {protocol::chat::kSendRedPocket, R"({"itemId": "IM_RedPocketWorld"})"},
    {protocol::chat::kOpenRedPocket, R"({"id": 1})"},
    {protocol::chat::kReportPlayer, R"({"rid": "2_1", "content": "Boo", "time": 1, "reason": 1})"},
    {protocol::share::kShareReward, R"({"shareId": "Share8"})"},
    {protocol::spstage::kEnterSpStage, R"({"pointId": "GoM01P01"})"},
    {protocol::spstage::kFinishSpStage, R"({"pointId": "GoM01P01", "battle": 0, "resultData": {"result": 1}})"},
    {protocol::spstage::kSweepSpStage, R"({"pointId": "GoM01P01"})"},
    {protocol::spstage::kQuickChallenge, R"({"pointId": "GoM01P01"})"},
    {protocol::spstage::kWatchSpReport, R"({"pointId": "GoM01P01", "rid": "1001_1"})"},
    {protocol::spstage::kGetBestReports, R"({"pointId": "GoM01P01"})"},
    {protocol::spstage::kOpenSpProgressReward, R"({"targetProgress": "SSPro_Gold_1"})"},
    {kObtainHardStarReward, R"({"mapId": "H01", "stars": 3})"},
    {kOneKeyGetHardReward, R"({"mapId": "H01"})"},
    {kObtainHardPointReward, R"({"pointId": "H01P01", "kind": 3})"},

    {kOpenPractice, "{}"},
    {kTriggerEventPoint, R"({"eventPointId": "EP_Glasses", "params": ""})"},
    {kContinueReward, R"({"eventPointId": "EP_Coin"})"},
    {kTriggerEventEgg, R"({"eggType": "1"})"},
    {kTriggerComboReward, "{}"},

    {kEnterPractice, R"({"pointId": "PM01P01"})"},
    {kFinishPractice, R"({"pointId": "PM01P01", "resultData": {"result": 1, "opData": []}})"},
    {kGetPracticeReward, R"({"pointId": "PM01P01", "kind": "firstPassReward"})"},
    {kGetPracticeBest, R"({"pointId": "PM01P01"})"},

    {kChangeHeadImg, R"({"headImg": "P002"})"},
    {kChangeHeadFrame, R"({"headFrame": "F001"})"},
    {kChangeBackground, R"({"playerBackground": "court"})"},
    {kExchangeCode, R"({"content": "FIRSTNIGHT"})"},
    {kOpenGiftBox, R"({"mythGiftId": "mid"})"},
    {kBugFeedback, R"({"question": "Why is the fire smaller than the hat?"})"},
    {protocol::popup::kGetPosters, "{}"},

    {protocol::mailbox::kAllMails, "{}"},
    {protocol::mailbox::kUnreadMails, "{}"},
    {protocol::mailbox::kEnterMailbox, "{}"},
    {protocol::mailbox::kReadMail, R"({"mailId": 1})"},
    {protocol::mailbox::kMailRewards, R"({"mailId": 1})"},
    {protocol::mailbox::kAllMailRewards, R"({"mailIds": [2]})"},

    {protocol::friends::kFriendList, "{}"},
    {protocol::friends::kFindFriends, R"({"name": "Kettle"})"},
    {protocol::friends::kApplyFriend, R"({"rid": "n1_1", "message": "Hello!"})"},
    {protocol::friends::kAnswerApply, R"({"rid": "n2_1", "yes": true})"},
    {protocol::friends::kGiveGifts, R"({"rids": ["2_1"]})"},
    {protocol::friends::kTakeGifts, R"({"rids": ["2_1"]})"},
    {protocol::friends::kFriendRemark, R"({"rid": "2_1", "remark": "Bobby"})"},
    {protocol::friends::kRemoveFriend, R"({"rid": "n2_1"})"},
    {protocol::friends::kAddToBlackList, R"({"rid": "n3_1"})"},
    {protocol::friends::kLeaveBlackList, R"({"rid": "n3_1"})"},
    {protocol::friends::kBlackListPage, R"({"start": 1, "count": 20})"},
    {protocol::friends::kSimpleFriendInfo, R"({"rid": "2_1"})"},
    {protocol::friends::kFriendPk, R"({"rid": "n1_1"})"},

    {protocol::arena::kMyRank, "{}"},
    {protocol::arena::kArenaData, R"({"arenaType": "arena"})"},
    {protocol::arena::kChallenge, R"({"rival": 7, "rid": "n1_1"})"},
    {protocol::arena::kRefreshPlayer, "{}"},
    {protocol::arena::kBuyChallengeTimes, R"({"times": 2, "useTicket": true})"},
    {protocol::arena::kGetScoreReward, R"({"score": 2})"},
    {protocol::arena::kGetRankReward, R"({"rank": 1000})"},
    {protocol::arena::kChangeDeclare, R"({"declareText": "Mind the hat."})"},
    {protocol::arena::kGetSeasonReward, "{}"},
    {protocol::arena::kArenaReport, "{}"},
    {protocol::arena::kOffTip, "{}"},
    {protocol::arena::kReport, R"({"reportId": "-1"})"},
    {protocol::arena::kAutoEmbattleTeam, "{}"},
    {protocol::arena::kChangePlayerImage, R"({"headImg": "P002"})"},
    {protocol::arena::kGiveThumbsUp, R"({"reportId": "-1"})"},
    {protocol::arena::kArenaWipe, R"({"rival": 7, "rid": "n1_1"})"},
    {protocol::arena::kArenaWorship, R"({"rank": 1, "rid": "n1_1"})"},
    {protocol::arena::kArenaRevenge, R"({"reportId": "1"})"},
    {protocol::arena::kGetAllScoreReward, "{}"},
    {protocol::arena::kGetAllOnekeyWorship, "{}"},
    {protocol::arena::kGetAllOnekeyStronger, "{}"},
    {protocol::crossarena::kCrossArenaData, "{}"},
    {protocol::crossarena::kRefreshRivals, "{}"},
    {protocol::crossarena::kBuyChallengeTimes, "{}"},
    {protocol::crossarena::kReports, "{}"},
    {protocol::crossarena::kChangeSlogan, R"({"declareText": "Mind the boat."})"},
    {protocol::crossarena::kEnterBattle, R"({"rivalId": "n1_1", "rivalRank": 7})"},
    {protocol::crossarena::kScoreReward, R"({"score": 2})"},
    {protocol::crossarena::kAllScoreRewards, "{}"},
    {protocol::crossarena::kRankReward, R"({"rankId": 1})"},
    {protocol::crossarena::kAllRankRewards, "{}"},
    {protocol::crossarena::kServerReward, "{}"},
    {protocol::crossarena::kReportData, R"({"reportId": "-1"})"},
    {protocol::crossarena::kBoost, R"({"cheeredId": "n1_1"})"},
    {protocol::crossarena::kChangeHeadImg, R"({"headImg": "P002"})"},
    {protocol::arena::kQueryGroups, "{}"},
    {protocol::arena::kEnterGroup, R"({"groupId": "Group_2"})"},
    {protocol::arena::kRandomJoin, "{}"},
    {protocol::arena::kQueryBroadCast, "{}"},
    {protocol::playerinfo::kPlayerInfo, R"({"rid": "n1_1", "showType": ""})"},
    {protocol::playerinfo::kCompareTeams, R"({"rid": "n1_1", "type": "common"})"},
    {protocol::playerinfo::kPlayerHero, R"({"rid": "2_1", "heroId": "H002", "type": "common"})"},
    {protocol::playerinfo::kPraisePlayer, R"({"rid": "2_1"})"},
    {protocol::rank::kRankData, R"({"type": 11, "start": 1, "end": 20})"},
    {protocol::rank::kSubRankData, R"({"type": 31, "subId": "H002", "start": 1, "end": 20})"},
    {protocol::rank::kWorship, R"({"type": 11, "targetRid": "n1_1"})"},
    {protocol::rank::kOnekeyWorship, "{}"},
    {protocol::rank::kArenaRank, R"({"subId": "AS_1", "start": 1, "end": 20})"},
    {protocol::rank::kArenaGroupRank, R"({"subId": "AS_1", "groupId": "Group_1", "start": 1, "end": 20})"},
    {protocol::rank::kMythLineRank, R"({"subId": "1", "start": 1, "end": 20})"},
    {protocol::rank::kClubArenaRank, R"({"start": 1, "end": 20})"},
    {protocol::rank::kSubWorship, R"({"type": 11, "subId": "", "targetRid": "n1_1"})"},

    {protocol::artifact::kUpArtifact, R"({"id": "Artifact_2"})"},
    {protocol::artifact::kUpArtifactPoint, R"({"id": "Artifact_1", "pointId": "ArtiPoint_1_1"})"},
    {protocol::artifact::kRsetArtifact, R"({"id": "Artifact_1"})"},
    {protocol::artifact::kUnlockSoul, R"({"id": "Artifact_1", "soulId": "ArtiSoul_1_2"})"},
    {protocol::artifact::kRsetSoul, R"({"id": "Artifact_1", "soulId": "ArtiSoul_1_1"})"},
    {protocol::artifact::kHistoryRewards, R"({"id": "Artifact_1"})"},
    {protocol::artifact::kArtiRewards, R"({"id": "Artifact_6", "rewardIds": ["Artifact_6_R1_0"]})"},
    {protocol::artifact::kUpArtifactIlvana, R"({"id": "Artifact_6", "actionId": "ArtiAction_6_1"})"},

    {protocol::collection::kUnlockFavor, R"({"heroId": "H002", "phaseId": "CollectPhase_H002_2_1"})"},
    {protocol::collection::kSecretReward, R"({"heroId": "H002", "secretId": "CollectSecret_H002_1"})"},
    {protocol::collection::kUnlockStory, R"({"heroId": "H002", "storyId": "ColStory_H002_1"})"},
    {protocol::collection::kBirthdayGift, R"({"heroId": "H002"})"},
    {protocol::collection::kGroupReward, R"({"groupId": "CollectGroup_1", "star": 6})"},
    {protocol::collection::kOpenMemory, R"({"memoryId": "CollectMemory_2"})"},
    {protocol::collection::kExchangeFood, R"({"id": "IM_Food01", "way": 1, "amount": 3})"},
    {protocol::shop::kShopBuy, R"({"shopId": "Shop1", "positionId": "2", "amount": 1, "goodsId": "Shop1_2"})"},
    {protocol::shop::kShopRefresh, R"({"shopId": "Shop1"})"},
    {protocol::shop::kShopAutoSell, "{}"},
    {protocol::recharge::kOrder, R"({"payId": "Pay_Mall_6"})"},
    {protocol::recharge::kPayWithPlayMoney, R"({"orderId": "1_1-1"})"},
    {protocol::recharge::kMonthCardReward, R"({"id": "MC_Welfare"})"},
    {protocol::recharge::kPrivilegeReward, R"({"type": "member"})"},
    {protocol::activity::kDoActivity,
     R"({"activityId": "Act_Task_1", "childId": "", "param": {"doActivityType": 101, "taskId": "ActTask_Week_2"}})"},
    {protocol::activity::kActivityById, R"({"activityId": "Act_Task_1", "childId": ""})"},
    {protocol::supply::kGetSupplyReward, R"({"positionId": "Power", "stageId": "1"})"},
    {protocol::adventure::kBuyVitality, "{}"},
    {protocol::adventure::kBuyVigour, "{}"},
    {protocol::adventure::kEnterAdventureBattle, R"({"pointId": "AM028P03"})"},
    {protocol::adventure::kFinishAdventureBattle, R"({"pointId": "AM028P01", "battle": 1, "resultData": {}})"},
    {protocol::adventure::kObtainAdventureReward, "{}"},
    {protocol::adventure::kChangeAdventurePoint, R"({"pointId": "AM028P02"})"},
    {protocol::adventure::kLeaveAdventureBattle, "{}"},
    {protocol::adventure::kFinishAdEnemy, R"({"beats": 3, "helps": 1})"},
    {protocol::adventure::kWipeOneFinishAdEnemy, "{}"},
    {protocol::adventure::kObtainAdBoxReward, R"({"positionId": 0})"},
    {protocol::adventure::kChangeAdBoxRewardIndex, R"({"positionId": 3})"},
    {protocol::adventure::kUnlockAdBoxReward, R"({"positionId": 1})"},
    {protocol::adventure::kCloseAdBoxReward, R"({"positionId": 1})"},
    {protocol::adventure::kEnterAdventureStage, "{}"},
    {protocol::adventure::kLeaveAdventureStage, "{}"},
    {protocol::adventure::kBuyAdventureRewardMax, "{}"},
    {protocol::adventure::kUniqueSkillDamage, "{}"},
    {protocol::adventure::kWipeAdventureStage, R"({"pointId": "AM028P02"})"},
    {kGetHeroPresent, R"({"presentId": "Present_1"})"},
    {protocol::teambattle::kCreateTeam, R"({"rivalId": "TB_1"})"},
    {protocol::teambattle::kQuickJoin, R"({"rivalId": "TB_1"})"},
    {protocol::teambattle::kLeaveTeam, "{}"},
    {protocol::teambattle::kForbidQuickJoin, R"({"forbid": 1})"},
    {protocol::teambattle::kSelectHero, R"({"heroId": "H012"})"},
    {protocol::teambattle::kSelectBuff, R"({"buffId": "SK_TeamBattle_2"})"},
    {protocol::teambattle::kInviteList, "{}"},
    {protocol::teambattle::kInvite, R"({"rid": "n1_1"})"},
    {protocol::teambattle::kJoinTeam, R"({"teamId": "T1"})"},
    {protocol::teambattle::kWorldInvite, "{}"},
    {protocol::teambattle::kEnterTeamBattle, R"({"places": {"1": 5}})"},
    {protocol::teambattle::kFinishTeamBattle, R"({"battle": 1, "resultData": {}})"},
    {protocol::teambattle::kOpenTeamBox, R"({"index": 1})"},
    {protocol::teambattle::kGetCollectReward, R"({"id": "TBC_H002"})"},
    {protocol::task::kTaskReward, R"({"taskId": "Daily_Task_1"})"},
    {protocol::task::kBoxReward, R"({"type": "20"})"},
    {protocol::task::kWeekBoxReward, R"({"type": "400"})"},
};

class Cheater : public TestServer {
 protected:
  static constexpr int kRefuse = kChange + 1;

  Cheater() {
    Log::setSink([](auto, auto, auto) {});
    server->game().handle(kRefuse, [](Request request) {
      request.player.secret("touched");
      return Answer::refuse(kBadRequest);
    });
  }
  ~Cheater() override { Log::setSink({}); }

  /// Far into the game: everything is open, and there is something to take from every corner.
  void begin(bool rich) {
    winCampaign(kBob);
    winCampaign();
    change(kBob, [](PlayerData& data) { data.secret("friends") = json(R"({"friends": {"1_1": {"close": 1}}})"); });
    change(kAnn, [rich, this](PlayerData& data) {
      data.set("player.level", 80);
      data.set("player.practice.stageMaps.PM01.points.PM01P01", json(R"({"stars": 1, "firstPassReward": 1})"));
      for (const char* id : {"H002", "H012", "H014"}) {
        data.set(heroPath(id), json(R"({"level": 70, "quality": 50, "star": 6})"));
        for (const char* piece : {"_E1", "_E2"})
          data.set(heroPath(id, "equips." + (id + std::string(piece))), json(R"({"level": 60, "star": 8})"));
      }
      data.set(heroPath("H002", "skills"), json(R"({"Unique": {"level": 5}})"));
      data.set(heroPath("H002", "equips.H002_E1.equipRefineInfo"),
               json(R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 4}, "tempAttrRefine": {"num": 5},
                   "tempUpperLimit": {"limit": 3}}})"));
      data.set(heroPath("H014", "equips.H014_E1.equipRefineInfo"),
               json(R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 4}}})"));
      data.set(heroPath("H002", "souls"), json(R"({"H002_SS2": {"soulId": "1002"}})"));
      data.set(heroPath("H002", "potentials"), json(R"({"1": {"open": 1, "lv": 8, "broken": 1},
          "2": {"open": 1, "lv": 8}})"));
      data.set(heroPath("H012", "potentials.1"), json(R"({"open": 1, "lv": 2})"));
      data.set(heroPath("H012", "innerAttr.list"), json(R"({"0": 2, "1": 2, "2": 2, "3": 2})"));
      data.set(kDevelop + "souls", json(R"({"1001": {"level": 3}, "1002": {"level": 2}, "1006": {"level": 1}})"));
      data.set(kDevelop + "sectInfo.sects", json(R"({"Sect_3": {"catalog": {"level": 1}, "postures": {"Sect_3_P1":
          {"lock": 1}}}, "Sect_4": {"catalog": {"level": 1}}})"));
      data.set(kDevelop + "sectInfo.cdQueue.Sect_4", data.world().serverMillis() + 1'000'000);
      data.set(kDevelop + "signetInfo.signets", json(R"({"1": {"id": "Signet1_1", "level": 1, "lock": 1},
          "2": {"id": "Signet2_1", "level": 3, "lock": 1}, "3": {"id": "Signet1_2", "level": 1, "lock": 1}})"));
      data.set(kDevelop + "inheritanceMuseumData.Hall001", json(R"({"status": 2, "slots": {
          "Hall001_S2": {"heroId": "Heritage_H008"}, "Hall001_S3": {"heroId": "Heritage_H011"},
          "Hall001_S4": {"heroId": "Heritage_H023"}, "Hall001_S5": {"heroId": "Heritage_H026"}}})"));
      data.set(kDevelop + "artifacts",
               json(R"({"Artifact_1": {"stage": 2, "artiPoints": {"ArtiPoint_1_1": {"level": 1}},
          "artiSouls": {"ArtiSoul_1_1": 1}, "paid": {"IR_Gold": 2000}}, "Artifact_3": {"stage": 1}, "Artifact_6": {"stage": 1}})"));
      data.set("player.eventPoints.EP_Coin.status", 1);
      data.set("player.recoverInfo", json(R"({"isOpen": 1, "resources": {"Power": {"resource": "IR_Power", "stages": {
          "1": {"amount": 30}, "2": {"amount": 90, "diamondCost": 30}}}}})"));
      data.set(kDevelop + "collectInfo.heroes.H002.foods",
               json(R"({"CollectPhase_H002_1_1": 1, "CollectPhase_H002_1_2": 1, "CollectPhase_H002_1_3": 1})"));
      data.set("player.drawInfo.boxTimes", 5);
      const std::int64_t later = data.world().serverMillis() + 1'000'000'000;
      data.set("player.mallInfo.monthCards.MC_Welfare",
               Value::map({{"endTimes", later}, {"lastRewardTimes", 0}, {"lastDuration", 30}}));
      data.set("player.privilegeInfo.member", Value::map({{"endTime", later}, {"rewardTime", 0}}));
      data.set("player.activities.activityMap.Act_Task_1",
               Value::map({{"timeStamp", Value::map({{"openTs", 1}, {"finishTs", later}})},
                           {"taskList", json(R"({"ActTask_Week_2": {"taskStatus": 1}})")}}));
      data.set("player.taskCenter.dailyTaskManager.dailyAcPoint", 20);
      data.set("player.taskCenter.dailyTaskManager.weeklyAcPoint", 400);
      sendMail(data, "Mail001");
      data.secret("friends") = json(R"({"friends": {"2_1": {"close": 1, "got": true}}, "applies": {"n2_1": {}}})");
      for (const char* point : {"M01P01", "M01P02", "M01P03"}) data.set(pointPath("M01", point, "stars"), 3);
      data.set(pointPath("M01", "M01P04", "boxReward.status"), 0);
      data.set(pointPath("M01", "M01P05", "runBoxes.0"), json(R"({"initialPoint": "M01P04", "initialStatus": 0})"));
      data.set(pointPath("E01", "E01P01", "times"), 3);
      data.set(pointPath("H01", "H01P01", "stars"), 3);
      data.set("player.spStages.StageSp_Gold", json(R"({"total": 150, "points": {"GoM01P01": {"progress": 0.8}}})"));
      data.set("player.teams.HARD", json(R"({"waves": [{"1": "H002"}, {"1": "H012"}], "sub": {}})"));
      data.set("player.stageBadgeInfo.badgeTaken.Badge_Ticket", 1);
      data.set("player.arena", json(R"({"season": 1, "seasonId": "AS_1", "matrix": "BM_ArenaSeason_1", "times": 5,
          "score": 6, "best": 900, "prize": {"seasonId": "AS_1", "rank": 900}})"));
      data.set("player.crossArena", json(R"({"season": {"number": 1, "id": "CS_1"}, "matrix": "BM_CrossArenaSeason",
          "times": 5, "boosts": 3, "score": 6, "highest": 2, "totalTimes": 9})"));
      data.set("player.saStages", json(R"({"point": "AM028P01", "stars": {"AM028P01": 1, "AM028P02": 3}, "flair": 12,
          "load": {"IR_Gold": {"amount": 900, "time": 1}, "IM_CocoaExp": {"amount": 9, "time": 1}}, "waiting": 2,
          "enemy": {"number": 1, "hp": 600, "seed": 7, "time": 0},
          "boxes": {"0": {"quality": 1, "endTime": 1}, "1": {"quality": 2, "endTime": 99999999999}}})"));
      putTeamTogether();
      data.set("player.tbInfo", json(R"({"collect": {"TBC_H002": {"count": 1}}, "team": {"id": "T1", "rival": "TB_1",
          "captain": "1_1", "quick": true, "players": {"1": {"rid": "1_1", "heroId": "H002"}}}})"));
      if (!rich) return data.set("player.bag", Value::map());
      for (const std::string& id : data.world().config().getKeysOfTable("Item"))
        give(data, Amounts{{id, id.starts_with("IM_") ? 5000 : 500'000'000}});
      spend(data, {{std::string(CurrencyIdKind::kPower), 500}});
    });
  }
  /// What the server itself keeps of Ann's team.
  void putTeamTogether() {
    Value team = json(R"({"id": "T1", "rival": "TB_1", "captain": "1_1", "quick": true, "changed": 99999999999,
        "boxes": {}, "players": {"1": {"rid": "1_1", "nickname": "Ann", "heroId": "H002", "trait": "GANK",
        "passStages": 0, "buffId": "SK_TeamBattle_1"}}})");
    team.set("made", server->game().world().serverMillis() / 1000);
    server->game().secret("teambattle.team.T1") = team;
  }
  /// Once to take what is free, once more to have asked for it twice.
  void takeWhatIsFree() {
    for (int i = 0; i < 6; ++i)
      for (const auto& [opcode, params] : kHonest) ask(opcode, params);
    for (const char* pool : {"HeroGoldOnce", "HeroDiamondOnce"})
      for (int i = 0; i < 10; ++i) ask(kFreeRecruit, Value::map({{"poolId", pool}}));
  }
  void attackEverything(const std::function<void(int opcode, const Value& params, const Value& answer)>& check) {
    for (const int opcode : server->game().opcodes()) {
      if (opcode >= kChange) continue;
      ASSERT_TRUE(kHonest.contains(opcode)) << opcode << " needs an honest example in this file";
      eachChange(json(kHonest.at(opcode)), [&](const Value& params) { check(opcode, params, ask(opcode, params)); });
      check(opcode, Value::map(), ask(opcode, Value::map()));
    }
  }
  static std::string shown(int opcode, const Value& params) {
    return std::to_string(opcode) + " " + writeJson(params).substr(0, 300);
  }
};

TEST_F(Cheater, GetsAnAnswerToEverythingAndNoHalfOfAnything) {
  begin(true);
  const Value before = player().tree(), bob = player(kBob).tree();
  const auto restore = [&] {
    change(kAnn, [&](PlayerData& data) {
      data.set("player", before["player"]);
      putTeamTogether();
    });
    ask(kRefuse);  // the models begin anew from that
  };
  // Nothing of the kind is there: no fight and no chain in it, no second team, no rival on that place, no message, no
  // birthday, nobody who is that far, nothing spare; one follows the stars.
  const std::set<int> refused{kFinishStage,
                              kFinishHardStage,
                              kFinishPractice,
                              kHeroVelarSkillUp,
                              protocol::spstage::kFinishSpStage,
                              protocol::spstage::kWatchSpReport,
                              kTriggerComboReward,
                              protocol::adventure::kFinishAdventureBattle,
                              protocol::teambattle::kCreateTeam,
                              protocol::teambattle::kQuickJoin,
                              protocol::teambattle::kJoinTeam,
                              protocol::teambattle::kInvite,
                              protocol::teambattle::kFinishTeamBattle,
                              protocol::teambattle::kOpenTeamBox,
                              protocol::rank::kStageRankReport,
                              protocol::arena::kChallenge,
                              protocol::arena::kArenaWipe,
                              protocol::arena::kArenaRevenge,
                              protocol::arena::kArenaWorship,
                              protocol::crossarena::kEnterBattle,
                              protocol::crossarena::kServerReward,
                              protocol::crossarena::kBoost,
                              protocol::collection::kBirthdayGift,
                              protocol::shop::kShopAutoSell,
                              protocol::chat::kSharedReport,
                              protocol::chat::kCancelDate,
                              protocol::chat::kTakeDate,
                              protocol::chat::kDateReport,
                              protocol::chat::kOpenRedPocket};
  for (const auto& [opcode, params] : kHonest) {
    clock.advance(2);  // nobody talks faster
    EXPECT_EQ(code(opcode, params) != GS_SUCCESS, refused.contains(opcode)) << opcode << " " << params;
    restore();
  }
  attackEverything([&](int opcode, const Value& params, const Value& answer) {
    ASSERT_TRUE(answer["resCode"].isNumber()) << shown(opcode, params);
    ASSERT_NE(answer["resCode"].integer(), GS_SERVER_ERROR) << shown(opcode, params);
    if (answer["resCode"].integer() != GS_SUCCESS) {
      ASSERT_FALSE(answer.contains("d") || answer.contains("del")) << shown(opcode, params);
      ASSERT_EQ(player().tree(), before) << shown(opcode, params);
    } else if (answer.contains("d") || answer.contains("del")) {
      for (const auto& [id, entry] : player().at("player.bag").members())
        ASSERT_TRUE(entry["count"].number(-1) >= 0 && entry["count"].number() <= 1e15) << id << shown(opcode, params);
      restore();
    }
  });
  // Ann may greet and applaud him, and no more.
  for (const char* owned : {"bag", "develop", "level", "teams", "nickname"})
    EXPECT_EQ(player(kBob).tree()["player"][owned], bob["player"][owned]) << owned;
}

TEST_F(Cheater, GetsNothingForNothing) {
  begin(false);
  takeWhatIsFree();
  change(kAnn, [](PlayerData& data) { data.set("player.bag", Value::map()); });
  const auto wealth = [this] {
    double sum = 0;
    for (const auto& [id, entry] : player().at("player.bag").members()) sum += entry["count"].number();
    for (const char* owned : {"heroes", "souls"}) sum += player().at(kDevelop + owned).size();
    return sum;
  };
  double owned = wealth();
  attackEverything([&](int opcode, const Value& params, const Value&) {
    ASSERT_LE(wealth(), owned) << shown(opcode, params);
    owned = wealth();
  });
}

}  // namespace
}  // namespace qel
