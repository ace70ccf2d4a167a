// Clubs: founding, joining, leading and leaving them, and donations.
#include <gtest/gtest.h>

#include "TestClubs.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/debug.h"
#include "protocol/develop.h"
#include "protocol/friends.h"
#include "protocol/mailbox.h"
#include "protocol/playerinfo.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/club/model/PlayerClub.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/club/ClubArenaHost.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/TownClubs.h"
#include "server/features/debug/DebugOperations.h"
#include "support/Calendar.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

using ClubTest = TestClubs;

// `join` answers 0 both when a player gets in and when he merely applies, so the code alone
// doesn't prove membership. With audit type 2 Bob becomes an applicant, and his `player.clubId`
// stays empty until Ann accepts him.
TEST_F(ClubTest, AnApplicantIsAcceptedIntoANewClub) {
  const std::string id = foundClub();
  EXPECT_EQ(info()["position"].integer(), 1);
  EXPECT_EQ(info()["memberLimit"].integer(), 30);
  EXPECT_EQ(info()["playerCount"].integer(), 5) << "four neighbours come on the first day";
  EXPECT_EQ(code(kCreateClubFree, R"({"name": "Second Try", "icon": "clubIcon1"})"), kHasClub);

  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 20, "combat": 0})"), 0);
  EXPECT_EQ(join(id, kBob), 0);
  EXPECT_EQ(player(kBob).at("player.clubId").text(), "") << "he only stands at the door";
  EXPECT_EQ(join(id, kBob), kAskedAlready);
  EXPECT_EQ(ask(kAuditList)["data"]["lb"].at(0)["rid"].text(), kBob);
  EXPECT_EQ(code(kAgreeApply, Value::map({{"rid", kBob}})), 0);
  EXPECT_EQ(info(kBob)["clubId"].text(), id);
  EXPECT_EQ(world(kBob).get<PlayerClub>().getInfo().clubId, id);
  EXPECT_EQ(ask(kMemberList)["data"]["lb"].size(), 6u);
  EXPECT_EQ(ask(kAuditList)["data"]["lb"].size(), 0u);
}

TEST_F(ClubTest, ClubNamesAreUniqueAndDecent) {
  foundClub();
  // Each of the refused attempts leaves Bob without a club, so the next one can be made by the
  // same player. Some names differ from a used one in case, or by a digit that looks like a
  // letter.
  const auto name = [&](const char* name) {
    return code(kCreateClubFree, Value::map({{"name", name}, {"icon", "clubIcon1"}}), kBob);
  };
  EXPECT_EQ(name("the wet umbrellas"), kNameTaken);
  EXPECT_EQ(name("The Wet Umbre1las"), kNameTaken) << "nobody sees the difference";
  EXPECT_EQ(name("The Late Applause"), kNameTaken) << "a club of the town";
  EXPECT_EQ(name("No"), kBadName);
  EXPECT_EQ(name("  Blanks  "), kBadName);
  EXPECT_EQ(name("The Superbastards"), kBadName) << "as for players";
  const std::int64_t prisms = held("IR_Diamond", kBob);
  EXPECT_EQ(code(kCreateClub, R"({"name": "Good Name", "icon": "clubIcon1"})", kBob), 0);
  EXPECT_EQ(held("IR_Diamond", kBob), prisms - 100);
  EXPECT_EQ(code(kQuitClub, "{}", kBob), 0);
  // Bob's remaining diamonds are spent to the last one. The paid request then fails for lack of
  // money, and the free one because he has founded a club before.
  change(kBob, [&](PlayerData& data) { spend(data, {{"IR_Diamond", prisms - 100}}); });
  EXPECT_EQ(code(kCreateClub, R"({"name": "Other Name", "icon": "clubIcon1"})", kBob), codes::kNotEnough);
  EXPECT_EQ(code(kCreateClubFree, R"({"name": "Other Name", "icon": "clubIcon1"})", kBob), codes::kConditionMissing)
      << "only the first one is free";
  EXPECT_EQ(player(kBob).at("player.clubId").text(), "");
}

TEST_F(ClubTest, JoiningAndLeavingOftenDoesNotFloodTheChat) {
  using namespace protocol::chat;
  const std::string id = foundClub();
  winCampaign();
  ASSERT_EQ(code(kSay, R"({"roomType": 2, "roomId": "", "content": "Rehearsal at eight"})"), 0);
  // Sixty rounds make 120 arrivals and departures. If each left a line in the chat for good, they
  // could push Ann's message out of the history that `kHistory` returns.
  for (int times = 0; times < 60; ++times) {
    ASSERT_EQ(join(id, kBob), 0);
    ASSERT_EQ(code(kQuitClub, "{}", kBob), 0);
  }
  const Value heard = ask(kHistory, R"({"since": 0})")["data"]["rooms"]["2"][id]["messages"];
  bool talk = false;
  for (const Value& line : heard.items()) talk = talk || line["content"].view() == "Rehearsal at eight";
  EXPECT_TRUE(talk) << heard.size();
}

TEST_F(ClubTest, TheLastFreePlaceIsGivenOnce) {
  const std::string id = foundClub();
  removeNeighbours(id);
  // Ann and the 28 players from 10 to 37 make 29 members, which leaves one place of 30. Two
  // applicants then wait for it, and two people who may accept each try to let one in.
  for (int number = 10; number < 38; ++number) ASSERT_EQ(join(id, anotherPlayer(number)), 0);
  EXPECT_EQ(info()["playerCount"].integer(), 29);
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  join(id, kBob);
  join(id, kCat);
  EXPECT_EQ(code(kChangePosition, R"({"rid": "10_1", "position": 2})"), 0);
  EXPECT_EQ(code(kAgreeApply, Value::map({{"rid", kBob}}), "10_1"), 0);
  EXPECT_EQ(code(kAgreeApply, Value::map({{"rid", kCat}})), kClubFull);
  EXPECT_EQ(info()["playerCount"].integer(), 30);
  EXPECT_EQ(player(kCat).at("player.clubId").text(), "");

  const int helpers = technologyOf(server->game(), *clubs().read(id)).getEliteLimit();
  // Player 10 already is a helper, so one fewer than the limit can follow. With a limit of 3,
  // players 11 and 12 are appointed and 13 is refused.
  for (int number = 11; number <= 10 + helpers; ++number)
    EXPECT_EQ(code(kChangePosition, Value::map({{"rid", std::to_string(number) + "_1"}, {"position", 2}})),
              number < 10 + helpers ? 0 : kEliteFull);
}

TEST_F(ClubTest, TheNameOfAClubLeftToNeighboursCanBeUsedAgain) {
  const std::string before = foundClub();
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  // Neighbours still live in the club, so it goes on existing and keeps its name until somebody
  // pays for a new club of that name.
  ASSERT_GT(clubs().read(before)->members.size(), 0u);
  const Value again = Value::map({{"name", "The wet Umbrellas"}, {"icon", "clubIcon1"}});
  change(kAnn, [](PlayerData& data) { data.set("player.bag.IR_Diamond.count", 0); });
  EXPECT_EQ(code(kCreateClub, again), codes::kNotEnough);
  EXPECT_EQ(clubs().nameOf(before), "The Wet Umbrellas") << "nobody has paid for it";
  grant("IR_Diamond", 1000);
  EXPECT_EQ(code(kCreateClub, again), 0);
  EXPECT_EQ(info()["name"].text(), "The wet Umbrellas");
  EXPECT_EQ(clubs().nameOf(before), "Once The Wet Umbrellas");
  const std::string second = info()["clubId"].text();
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  EXPECT_EQ(code(kCreateClub, again), 0);
  // The two old names differ just in case and count as the same, so the second former club needs
  // the number 2 to be told apart.
  EXPECT_EQ(clubs().nameOf(second), "Once The wet Umbrellas 2") << "nobody takes it for the first one";
}

TEST_F(ClubTest, NeighboursMakeRoomForRealPlayers) {
  // The most active club of the town, which fills with neighbours.
  const std::string id = server->game().get<Neighbours>().roleId(1);
  EXPECT_EQ(join(id, kAnn), 0);
  for (int number = 10; number < 20; ++number) ASSERT_EQ(join(id, anotherPlayer(number)), 0) << number;
  // A club full of neighbours stays at its limit while real players arrive, because neighbours
  // give up their places. `people` counts the real ones, Ann and ten others.
  const Value club = info();
  EXPECT_EQ(club["playerCount"].integer(), club["memberLimit"].integer());
  EXPECT_EQ(clubs().people(id).size(), 11u);
}

// Founding a club withdraws the founder's open application. A leader who still tries to accept him
// gets an answer with `gone`, and neither the member count nor Bob's own club changes.
TEST_F(ClubTest, AnApplicantWhoHasFoundedAClubCanNotBeAccepted) {
  const std::string first = foundClub();
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  join(first, kBob);
  foundClub(kBob, "Bob's Own");
  EXPECT_EQ(info()["applyCount"].integer(), 0) << "he stands at her door no more";
  const std::int64_t before = info()["playerCount"].integer();
  EXPECT_TRUE(ask(kAgreeApply, Value::map({{"rid", kBob}}))["data"].has("gone"));
  EXPECT_EQ(info()["playerCount"].integer(), before);
  EXPECT_EQ(ask(kAuditList)["data"]["lb"].size(), 0u);
  EXPECT_NE(info(kBob)["clubId"].text(), first);
}

/// After ten days a few clubs of the town have enough strong members for the club arena. For a player who may fight
/// there, the list begins with such a club.
TEST_F(ClubTest, TheClubListBeginsWithTheBestClubForThePlayer) {
  change(kAnn, [](PlayerData& data) { data.set("player.level", 56); });
  pass(10);
  const Value doors = ask(kSearchClub, R"({"name": "", "start": 1, "end": 20})")["data"]["lb"];
  ASSERT_EQ(doors.size(), 20u);
  const Value& first = doors.at(0);
  EXPECT_TRUE(first.has("best"));
  EXPECT_GE(first["fighters"].integer(), 4) << "she is the fifth";
  EXPECT_TRUE(std::ranges::any_of(doors.items(), [](const Value& club) { return club["fighters"].integer() < 4; }));
  for (std::size_t i = 1; i < doors.size(); ++i) {
    EXPECT_FALSE(doors.at(i).has("best"));
    EXPECT_NE(doors.at(i)["clubId"], first["clubId"]);
  }
  EXPECT_EQ(code(kQuickJoinClub, "{}"), 0);
  EXPECT_EQ(info()["clubId"], first["clubId"]);
}

TEST_F(ClubTest, QuickJoinWorksThoughTheLivelyClubsAreClosed) {
  // Clubs 1 to 8 are closed directly in their records. Quick join must then look further instead
  // of failing at a closed door.
  change(kAnn, [&](PlayerData&) {
    for (int number = 1; number <= 8; ++number) {
      Club lively = *clubs().read(server->game().get<TownClubs>().idOf(number));
      lively.conditions.type = ClubAuditType::kClose;
      clubs().keep(lively);
    }
  });
  EXPECT_EQ(code(kQuickJoinClub, "{}"), 0);
}

TEST_F(ClubTest, NobodyCanApplyToMoreThanFiveClubs) {
  // Six clubs are founded, each by a player of its own, and Cat applies to all. The applications
  // to clubs 10 to 14 succeed; number 15 is the sixth and gets the same code as a repeated
  // application, so the text of `reason` has to tell the two cases apart.
  for (int number = 10; number <= 15; ++number) {
    const std::string leader = anotherPlayer(number);
    const std::string club = foundClub(leader, ("Umbrellas " + std::to_string(number)).c_str());
    ASSERT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})", leader), 0);
    const Value answer = ask(kApplyEnterClub, Value::map({{"clubId", club}}), kCat);
    EXPECT_EQ(answer["resCode"].integer(), number < 15 ? 0 : int(kAskedAlready));
    EXPECT_EQ(answer["reason"].text().starts_with("5 Clubs"), number == 15)
        << "else it would say that he has asked here";
  }
  EXPECT_EQ(ask(kApplyList, "{}", kCat)["data"]["lb"].size(), 5u);
}

// Unlike a founder who still leads his own club, Bob is free again when Ann tries to accept him.
// The application must be gone all the same, or he would be pulled into her club unasked.
TEST_F(ClubTest, AnApplicationEndsWhenThePlayerFoundsAClub) {
  const std::string first = foundClub();
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  join(first, kBob);
  foundClub(kBob, "Bob's Own");
  EXPECT_EQ(code(kQuitClub, "{}", kBob), 0);
  EXPECT_TRUE(ask(kAgreeApply, Value::map({{"rid", kBob}}))["data"].has("gone"));
  EXPECT_EQ(player(kBob).at("player.clubId").text(), "") << "he has not asked again";
}

TEST_F(ClubTest, ClubsLedByNeighboursAcceptEverybody) {
  const std::string id = foundClub();
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  join(id, kBob);
  // Bob applied while applications were allowed, and the club is closed after that. Once Ann
  // leaves, a neighbour leads: Bob gets in without an answer and Cat joins directly, in spite of
  // type 3.
  EXPECT_EQ(code(kSetThreshold, R"({"type": 3, "level": 0, "combat": 0})"), 0);
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  EXPECT_EQ(info(kBob)["clubId"].text(), id) << "nobody else would ever have answered him";
  EXPECT_EQ(join(id, kCat), 0);
}

// The mail count and the chosen welcome belong to the club, not to the leader. Bob takes both over
// with the position, while Ann starts at 0 in her next club.
TEST_F(ClubTest, ANewLeaderSeesHowManyMailsWereSentToday) {
  const std::string id = foundClub();
  join(id, kBob);
  EXPECT_EQ(code(kSendMail, R"({"title": "x", "text": "Soup at eight."})"), 0);
  EXPECT_EQ(code(kSetWelcome, R"({"index": 2})"), 0);
  EXPECT_EQ(code(kChangePosition, Value::map({{"rid", kBob}, {"position", 1}})), 0);
  EXPECT_EQ(world(kBob).get<PlayerClub>().getInfo().sendMailCount, 1);
  EXPECT_EQ(world(kBob).get<PlayerClub>().getInfo().welcomeIndex, 2);
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  EXPECT_EQ(code(kCreateClub, R"({"name": "The Dry Umbrellas", "icon": "clubIcon1"})"), 0);
  EXPECT_EQ(world(kAnn).get<PlayerClub>().getInfo().sendMailCount, 0);
}

TEST_F(ClubTest, ARealPlayerLeadsWhenTheLeaderHasLeft) {
  const std::string id = foundClub();
  join(id, kBob);
  join(id, kCat);
  // Bob joined before Cat, so the order of joining would favour him. Her donation is what makes
  // Cat the next leader.
  ask(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1", "donation": "ClubDonation_1"})", kCat);
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  EXPECT_EQ(info(kCat)["position"].integer(), 1) << "people before neighbours, and the one who gave first";
  EXPECT_EQ(lettersOf("Mail_Club_Lead", kCat), 1);
  const Value all = letters(kCat);
  for (const Value& letter : all.items())
    if (letter["mail"].view() == "Mail_Club_Lead")
      EXPECT_EQ(letter["customData"]["name"].text(), player(kAnn).at("player.nickname").text());
  EXPECT_EQ(code(kQuitClub, "{}", kCat), 0);
  EXPECT_EQ(code(kQuitClub, "{}", kBob), 0);
  ASSERT_TRUE(clubs().read(id)) << "neighbours lead on";
  removeNeighbours(id);
}

TEST_F(ClubTest, ALeaderWhoStaysAwayIsReplaced) {
  const std::string id = foundClub();
  join(id, kBob);
  // Ann's last request marks where her absence begins. After 13 days she still leads, after 15 Bob
  // does, so the limit lies between the two.
  ask(kClubInfo);
  pass(13, kBob);
  EXPECT_EQ(info(kBob)["position"].integer(), 3);
  pass(2, kBob);
  EXPECT_EQ(info(kBob)["position"].integer(), 1);
  EXPECT_GT(info()["position"].integer(), 1) << "Ann comes back as one of them";
  EXPECT_EQ(lettersOf("Mail_Club_Lent"), 1) << "and reads who leads now";
}

TEST_F(ClubTest, NeighboursWhoChangeClubsLeaveNoClubEmpty) {
  const std::string id = foundClub();
  const auto& town = server->game().get<Neighbours>();
  const std::vector<std::string> residents = town.clubMembers(9);
  change(kAnn, [&](PlayerData&) {
    Club club = *clubs().read(id);
    // `isFree` is asked again before each move, because each move changes the club left behind.
    // Once five members remain in club 9, the others there no longer count as free and the loop
    // passes them over.
    for (const std::string& one : residents)
      if (clubs().isFree(one)) clubs().addNeighbour(one, club);
    clubs().keep(club);
  });
  const Club left = *clubs().read(town.roleId(9));
  EXPECT_EQ(left.members.size(), 5u);
  EXPECT_NE(left.leader(), "");
  const auto free = [&] { return std::ranges::count_if(residents, [&](auto& one) { return clubs().isFree(one); }); };
  EXPECT_EQ(free(), 0);
  ask(kQuitClub);
  // Not free are the five who stayed in club 9 and the one who now leads Ann's old club, six in
  // all. Of 20 residents, 14 would be free.
  EXPECT_EQ(free(), std::ssize(residents) - 6) << "all whom she leaves behind, but for who leads them now";
}

TEST_F(ClubTest, TheFirstMemberOfAnEmptyClubLeadsIt) {
  const std::string id = server->game().get<Neighbours>().roleId(9);
  // The member list is emptied by hand, so the club has nobody who leads it. Ann gets position 1
  // because she is the first, and Bob, who follows, becomes an ordinary member with position 3.
  change(kAnn, [&](PlayerData&) {
    Club club = *clubs().read(id);
    club.members.clear();
    clubs().keep(club);
  });
  EXPECT_EQ(join(id, kAnn), 0);
  EXPECT_EQ(join(id, kBob), 0);
  EXPECT_EQ(info()["position"].integer(), 1);
  EXPECT_EQ(info(kBob)["position"].integer(), 3);
}

TEST_F(ClubTest, AnAbandonedClubAcceptsEverybody) {
  const std::string id = foundClub();
  const auto leader = [&] {
    return ask(kTargetClubInfo, Value::map({{"clubId", id}}), kBob)["data"]["club"]["proprieterRid"].text();
  };
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  EXPECT_EQ(join(id, kBob), 0);
  pass(8, kBob);
  EXPECT_EQ(leader(), kAnn) << "a holiday costs nobody his club";
  // After eight days Bob's first application has lapsed, so he gets 0 instead of `kAskedAlready`.
  // He still isn't a member, because the club keeps audit type 2 while Ann leads.
  EXPECT_EQ(join(id, kBob), 0) << "the old question stands no longer";
  EXPECT_EQ(player(kBob).at("player.clubId").text(), "");
  // Eight and seven days make fifteen since Ann was last there, and a neighbour takes over. From
  // then on a request to join lets Bob in at once.
  pass(7, kBob);
  EXPECT_TRUE(Neighbours::isNeighbour(leader()));
  EXPECT_EQ(finder().withRoom().back(), id) << "livelier ones come first";
  EXPECT_EQ(join(id, kBob), 0);
  EXPECT_EQ(info(kBob)["clubId"].text(), id);
}

TEST_F(ClubTest, AClubIsClosedWhenItsLastMemberLeaves) {
  const std::string id = foundClub();
  // With the neighbours gone Ann is the last member, and Bob waits as an applicant. When she
  // quits, what is tied to the club has to go with it: its record, its chat messages, the open
  // application and the claim to its name.
  removeNeighbours(id);
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  join(id, kBob);
  auto& hall = server->game().get<ChatHall>();
  const ChatHall::Room room{protocol::chat::ChatRoomType::kUnion, id};
  std::int64_t said = 0;
  change(kAnn, [&](PlayerData&) { said = hall.post(room, Value::map()); });
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  EXPECT_FALSE(clubs().read(id));
  EXPECT_TRUE(hall.find(room, said).isNull());
  EXPECT_EQ(join(id, kCat), kClubGone);
  EXPECT_EQ(ask(kApplyList, "{}", kBob)["data"]["lb"].size(), 0u);
  const Value letters = ask(protocol::mailbox::kAllMails, "{}", kBob)["data"]["mails"];
  EXPECT_EQ(letters.at(0)["mail"].text(), "Mail_Club_Closed") << "nobody waits at a closed door";
  EXPECT_EQ(foundClub(kBob, "The Wet Umbrellas").empty(), false) << "the name is free again";
}

TEST_F(ClubTest, DonationsCostWhatTheTablesSay) {
  foundClub();
  const auto give = [&](const char* donation, int times = 1) {
    return ask(kDonate, Value::map({{"techId", "ClubTech_House"},
                                    {"pointId", "Club_Contribute_1"},
                                    {"donation", donation},
                                    {"times", times}}));
  };
  grant("IR_Gold", 20000);
  const std::int64_t gold = held("IR_Gold"), ribbons = held("IR_Club");
  EXPECT_EQ(give("ClubDonation_3")["resCode"].integer(), codes::kBadRequest) << "too few members for that one";
  // Three donations a day are allowed. The first gives 50 exp for 3000 gold; `times` 0 then takes
  // the other two, for 100 exp and 6000 gold. That makes 150 exp and 9000 gold, and the club's own
  // record must show the same exp.
  EXPECT_EQ(give("ClubDonation_1")["data"]["exp"].integer(), 50);
  EXPECT_EQ(held("IR_Gold"), gold - 3000);
  EXPECT_EQ(held("IR_Club"), ribbons + 20);
  EXPECT_EQ(give("ClubDonation_1", 0)["data"]["exp"].integer(), 100) << "all that are left";
  EXPECT_EQ(held("IR_Gold"), gold - 9000);
  EXPECT_EQ(give("ClubDonation_1")["resCode"].integer(), codes::kNoTimesLeft);
  const std::int64_t exp = info()["techs"]["ClubTech_House"]["points"]["Club_Contribute_1"]["exp"].integer();
  EXPECT_EQ(exp, 150);

  EXPECT_EQ(code(kRecommendPoint, R"({"pointId": "Club_Contribute_ExtraNumber"})"), 0);
  EXPECT_EQ(code(kRecommendPoint, R"({"pointId": "Club_Jump_2"})"), kClubLevelTooLow) << "neighbours would give for it";

  // A player who joins another club gets no further donations on the same day.
  ask(kQuitClub);
  EXPECT_EQ(join(server->game().get<Neighbours>().roleId(2), kAnn), 0);
  EXPECT_EQ(give("ClubDonation_1")["resCode"].integer(), codes::kNoTimesLeft);
  pass(1);
  EXPECT_EQ(give("ClubDonation_1")["resCode"].integer(), 0);
}

TEST_F(ClubTest, NobodyDonatesMoreThanATechnologyPointNeeds) {
  const std::string id = foundClub();
  grant("IR_Gold", 100000);
  // A donation is worth 50 exp. With 40 missing one is taken and counts 40; with 60 missing two
  // count 60 rather than 100; with 1000 missing all three of the day count 150.
  const struct { int missing, gifts, exp; } cases[] = {{40, 1, 40}, {60, 2, 60}, {1000, 3, 150}};
  for (const auto& c : cases) {
    change(kAnn, [&](PlayerData& ann) {
      // Each case starts afresh: three donations, no exp gained today, so that the club's daily
      // limit plays no part, and a point one level below its highest with exactly `missing` exp to
      // go. Beyond that level there is no further one to take the surplus.
      ann.set("player.playerClub.donateCount.value", 3);
      ClubTechProgress almost{ClubTechPoint(ann.world(), "Club_Contribute_1").getMaxLevel() - 1};
      almost.exp = ClubTechPoint(ann.world(), "Club_Contribute_1", almost).getUpgradeExp() - c.missing;
      Club club = *clubs().read(id);
      club.expToday = 0;
      club.techs = json(R"({"ClubTech_House": {"points": {}}})");
      club.techs.edit("ClubTech_House").edit("points").set("Club_Contribute_1", writeFields(almost));
      clubs().keep(club);
    });
    const std::int64_t gold = held("IR_Gold");
    const Value data = ask(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1",
                                        "donation": "ClubDonation_1", "times": 0})")["data"];
    EXPECT_EQ(data["exp"].integer(), c.exp) << c.missing;
    // `full` speaks of the club's daily limit, which isn't reached here. A point that needs no
    // more exp must not set it.
    EXPECT_FALSE(data["full"].boolean()) << c.missing;
    EXPECT_EQ(clubs().read(id)->expToday, c.exp) << c.missing;
    EXPECT_EQ(held("IR_Gold"), gold - 3000 * c.gifts) << c.missing;
    EXPECT_EQ(player().at("player.playerClub.donateCount.value").integer(), 3 - c.gifts) << c.missing;
  }
}

TEST_F(ClubTest, TheClubhouseTellsWhetherTheDailyGiftWaits) {
  foundClub();
  const auto whistles = [this] { return ask(kClubInfo)["data"]["today"]["kettle"].boolean(); };
  EXPECT_TRUE(whistles());
  EXPECT_EQ(code(kTakeDailyGift, "{}"), 0);
  EXPECT_FALSE(whistles());
  pass(1);
  EXPECT_TRUE(whistles());
}

TEST_F(ClubTest, DonationsAboveTheDailyLimitAreRewardedInFull) {
  const std::string id = foundClub();
  change(kAnn, [&](PlayerData&) {
    Club club = *clubs().read(id);
    // The club may gain 5000 exp a day, so at 4980 a donation worth 50 adds just 20. The giver
    // still gets the whole 20 ribbons: the limit cuts what the club gains, not what he earns.
    club.expToday = 4980;
    clubs().keep(club);
  });
  grant("IR_Gold", 20000);
  const std::int64_t ribbons = held("IR_Club");
  const Value data = ask(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1",
                                      "donation": "ClubDonation_1"})")["data"];
  EXPECT_EQ(data["exp"].integer(), 20);
  EXPECT_TRUE(data["full"].present());
  EXPECT_EQ(held("IR_Club"), ribbons + 20);
}

TEST_F(ClubTest, ClubsOfTheTownGrowByTheirNeighboursDonations) {
  const std::string lively = server->game().get<Neighbours>().roleId(1);
  const auto level = [&] { return technologyOf(server->game(), *clubs().read(lively)).getClubLevel(); };
  EXPECT_EQ(level(), 1);
  // The clock jumps 90 days without anybody looking at the club in between. Its growth has to be
  // worked out when it is read, and joining must keep the level found then instead of starting
  // again.
  clock.advance(90 * 86400);
  const int later = level();
  EXPECT_GE(later, 4);
  EXPECT_LE(later, 9);
  EXPECT_EQ(join(lively, kAnn), 0);
  EXPECT_EQ(level(), later) << "kept as it was found";
  const std::string quiet = server->game().get<Neighbours>().roleId(40);
  EXPECT_LE(technologyOf(server->game(), *clubs().read(quiet)).getClubLevel(), 2) << "nobody comes there any more";
}

/// The state of the town's clubs must not depend on when somebody looks. A server that has just started computes it in
/// one go.
TEST_F(ClubTest, ClubsOfTheTownDoNotDependOnWhenSomebodyLooks) {
  auto& known = server->game().get<TownClubs>();
  // After so many days, reading a club skips those on which neighbours don't donate any more.
  for (int look = 0; look < 200; ++look, clock.advance(17 * 3600)) known.club(1);
  // This second instance has had no earlier looks. The comparison covers the whole town, so it
  // includes clubs that the loop above never read.
  TownClubs fresh(server->game());
  for (int number = 1; number <= known.count(); ++number)
    EXPECT_EQ(writeFields(fresh.club(number)), writeFields(known.club(number))) << number;
}

TEST_F(ClubTest, OnlyTheLeaderChangesTheClub) {
  const std::string id = foundClub();
  join(id, kBob);
  EXPECT_EQ(code(kModifyAnnounce, R"({"text": "Bring soup."})"), 0);
  EXPECT_EQ(info(kBob)["manifesto"].text(), "Bring soup.");
  const std::map<int, const char*> requests{{kModifyAnnounce, R"({"text": "No soup."})"},
                                            {kChangeHeadImg, R"({"icon": "clubIcon3"})"},
                                            {kSetThreshold, R"({"type": 3})"},
                                            {kKickOut, R"({"rid": "1_1"})"},
                                            {kChangePosition, R"({"rid": "1_1", "position": 3})"},
                                            {kSendMail, R"({"text": "Hello"})"},
                                            {kSendRecruit, "{}"},
                                            {kRecommendPoint, R"({"pointId": "Club_Jump_2"})"}};
  // Bob tries the whole list twice, first as an ordinary member with position 3, then as a helper
  // with position 2. The one request in it that his promotion opens is `kSendRecruit`.
  for (const bool helps : {false, true}) {
    EXPECT_EQ(code(kChangePosition, Value::map({{"rid", kBob}, {"position", helps ? 2 : 3}})), 0);
    for (const auto& [opcode, params] : requests)
      EXPECT_EQ(code(opcode, params, kBob), helps && opcode == kSendRecruit ? 0 : kNotAllowed)
          << opcode << (helps ? " of a helper" : "");
    const Value card = ask(protocol::playerinfo::kPlayerInfo, Value::map({{"rid", kCat}}), kBob)["data"];
    EXPECT_EQ(card["basicInfo"]["canInvite"].integer(), helps) << "helpers invite, too";
  }
  EXPECT_EQ(code(kSendMail, R"({"title": "x", "text": "Soup at eight."})"), 0);
  const Value letters = ask(protocol::mailbox::kAllMails, "{}", kBob)["data"]["mails"];
  EXPECT_EQ(letters.at(0)["mail"].text(), "Mail_Club_Letter");
  EXPECT_EQ(code(kKickOut, Value::map({{"rid", kBob}})), 0);
  EXPECT_EQ(player(kBob).at("player.clubId").text(), "");
}

TEST_F(ClubTest, APlayersCardOffersAnInvitationOnlyIfHeCanJoin) {
  foundClub();
  // Gives `canInvite` as 0 or 1 from the card that Ann sees. It is 0 when the player's level is
  // too low or when he already has a club, and a direct request to invite such a founder is
  // refused with a reason as well.
  const auto offers = [this](const std::string& rid) {
    return ask(protocol::playerinfo::kPlayerInfo, Value::map({{"rid", rid}}))["data"]["basicInfo"]["canInvite"]
        .integer();
  };
  EXPECT_EQ(offers(kBob), 1);
  change(kBob, [](PlayerData& data) { data.set("player.level", 5); });
  EXPECT_EQ(offers(kBob), 0) << "too young for a club";
  foundClub(kCat, "Cat's Own");
  EXPECT_EQ(offers(kCat), 0);
  EXPECT_EQ(ask(kInviteOne, Value::map({{"rid", kCat}}))["reason"].text(), "They have found a Club by now.");
}

TEST_F(ClubTest, ActivePlayersAreProposedBeforeThoseWhoStayAway) {
  const auto proposed = [&](const auto& request, const char* list) {
    int people = 0, neighbours = 0;
    const Value found = ask(request)["data"][list];
    // The condition picks one of the two counters and `++` raises it, so each entry is counted
    // exactly once, as a neighbour or as a real player.
    for (const Value& one : found.items()) ++(Neighbours::isNeighbour(one["rid"].view()) ? neighbours : people);
    return std::pair(people, neighbours);
  };
  for (int number = 10; number < 30; ++number) ask(kRequestPlayerInfo, "{}", anotherPlayer(number));
  foundClub();
  winCampaign();
  ask(protocol::friends::kApplyFriend, Value::map({{"rid", kBob}}));
  ask(protocol::friends::kAnswerApply, Value::map({{"rid", kAnn}, {"yes", true}}), kBob);
  ask(protocol::friends::kApplyFriend, R"({"rid": "n1_1"})");
  EXPECT_EQ(proposed(kInviteList, "lb"), std::pair(10, 0));
  EXPECT_EQ(proposed(protocol::friends::kFindFriends, "players"), std::pair(8, 0));
  // The clock alone moves here, with no request or poll during the ten days, so nobody is counted
  // as absent. `pass(8)` is what makes the players stay away, and neighbours then fill all ten
  // places.
  clock.advance(10 * 86400);
  EXPECT_EQ(proposed(kInviteList, "lb"), std::pair(10, 0)) << "the server was off, so nobody could come";
  pass(8);
  EXPECT_EQ(proposed(kInviteList, "lb"), std::pair(0, 10));
  EXPECT_EQ(proposed(protocol::friends::kFindFriends, "players"), std::pair(0, 8));
  ask(kRequestPlayerInfo, "{}", anotherPlayer(10));
  EXPECT_EQ(proposed(kInviteList, "lb"), std::pair(1, 9)) << "until he is back";
  const Value friends = ask(protocol::friends::kFriendList)["data"]["friends"];
  ASSERT_EQ(friends.size(), 2u);
  EXPECT_EQ(friends.at(1)["rid"].text(), kBob) << "the day's gifts begin with those who come";
}

TEST_F(ClubTest, FriendsComeFirstAmongThePlayersToInvite) {
  foundClub();
  // Friends come first even when their combat is far from the player's own.
  change(kCat, [](PlayerData& data) { data.set("player.topHeroesCombat", 9e9); });
  winCampaign();
  ask(protocol::friends::kApplyFriend, Value::map({{"rid", kCat}}));
  ask(protocol::friends::kAnswerApply, Value::map({{"rid", kAnn}, {"yes", true}}), kCat);
  // Keeps the order of the answer, so getting an equal list twice shows that the choice doesn't
  // change with each look. With `others` the page offers different players, and the friend who was
  // shown first must not come again.
  const auto guests = [&](const char* params) {
    std::vector<std::string> guests;
    const Value rows = ask(kInviteList, params)["data"]["lb"];
    for (const Value& row : rows.items()) guests.push_back(row["rid"].text());
    return guests;
  };
  const std::vector<std::string> first = guests("{}");
  EXPECT_EQ(first.front(), kCat);
  EXPECT_EQ(guests("{}"), first) << "whenever the page is opened";
  EXPECT_EQ(std::ranges::count(guests(R"({"others": true})"), kCat), 0);
}

TEST_F(ClubTest, AnInvitedPlayerCanJoinAClosedClub) {
  const std::string id = foundClub();
  EXPECT_EQ(code(kSetThreshold, R"({"type": 3, "level": 0, "combat": 0})"), 0);
  EXPECT_EQ(join(id, kBob), kMayNotJoin);
  const Value clubId = Value::map({{"clubId", id}});
  EXPECT_EQ(code(kAgreeInvite, clubId, kBob), kMayNotJoin);
  EXPECT_EQ(code(kInviteOne, Value::map({{"rid", kBob}})), 0);
  EXPECT_EQ(code(kInviteOne, Value::map({{"rid", kBob}})), kAskedAlready);
  EXPECT_EQ(code(kAgreeInvite, clubId, kBob), 0);
  EXPECT_EQ(info(kBob)["clubId"].text(), id);
  // Joining has used up the first invitation. After Bob has left, the closed club refuses him
  // until a second one is sent.
  EXPECT_EQ(code(kQuitClub, "{}", kBob), 0);
  EXPECT_EQ(join(id, kBob), kMayNotJoin);
  EXPECT_EQ(code(kInviteOne, Value::map({{"rid", kBob}})), 0);
  EXPECT_TRUE(ask(kTargetClubInfo, clubId, kBob)["data"]["club"]["invited"].present());
  EXPECT_EQ(join(id, kBob), 0) << "whoever was invited may also knock later";
}

TEST_F(ClubTest, PlayersOnTheLeadersBlacklistJoinOnlyByInvitation) {
  const std::string id = foundClub();
  const auto isOffered = [this](const char* guest) {
    const Value guests = ask(kInviteList)["data"]["lb"];
    return std::ranges::any_of(guests.items(), [&](const Value& one) { return one["rid"].view() == guest; });
  };
  // Before any blacklist the club is Bob's best choice and both players are offered. Without this
  // starting point the refusals below could have other causes.
  ASSERT_EQ(finder().bestFor(player(kBob)), id);
  ASSERT_TRUE(isOffered(kBob) && isOffered(kCat));
  ASSERT_EQ(code(protocol::friends::kAddToBlackList, Value::map({{"rid", kBob}})), 0);
  EXPECT_TRUE(!isOffered(kBob) && isOffered(kCat)) << "nor is he among those whom one tap invites";
  EXPECT_EQ(join(id, kBob), kMayNotJoin);
  EXPECT_NE(finder().bestFor(player(kBob)), id);
  // The other direction is milder. Cat ignores Ann, so the finder leads her elsewhere, but her own
  // request to join is accepted; it is the leader's list that closes the door.
  ASSERT_EQ(code(protocol::friends::kAddToBlackList, Value::map({{"rid", kAnn}}), kCat), 0);
  EXPECT_NE(finder().bestFor(player(kCat)), id) << "nobody is led to whom he ignores himself";
  EXPECT_EQ(join(id, kCat), 0) << "though he may go there";
  EXPECT_EQ(code(kInviteOne, Value::map({{"rid", kBob}})), 0);
  EXPECT_EQ(join(id, kBob), 0) << "whom somebody asks in is welcome all the same";
}

TEST_F(ClubTest, ADeclinedInvitationCanBeSentAgainTheNextDay) {
  const std::string id = foundClub();
  const Value bob = Value::map({{"rid", kBob}});
  EXPECT_EQ(code(kInviteOne, bob), 0);
  EXPECT_EQ(code(kDenyInvite, Value::map({{"clubId", id}}), kBob), 0);
  const auto& time = server->game().world().get<TimeUtil>();
  // `dayBegins` of the time 24 hours ahead is the start of the next day. With six hours to go,
  // 21,600 - 60 makes 21,540 seconds, which ends a minute before the change; the 120 seconds below
  // end a minute after it.
  clock.advance(static_cast<double>(time.dayBegins(time.now() + 86400) - time.now() - 60));
  EXPECT_EQ(code(kInviteOne, bob), kAskedAlready);
  clock.advance(120);
  EXPECT_EQ(code(kInviteOne, bob), 0);
  EXPECT_EQ(code(kDenyInvite, Value::map({{"clubId", id}}), kBob), 0);
  EXPECT_EQ(code(kAgreeInvite, Value::map({{"clubId", id}}), kBob), 0) << "he may still think better of it";
}

/// Debug operations do at once what takes players weeks.
TEST_F(ClubTest, DebugOperationsChangeClubs) {
  server->game().get<DebugOperations>().allow();
  // Returns the text of the answer. An empty text means that the operation was done; otherwise it
  // can hold a refusal, as without a club, or a report, as for 446.
  const auto run = [&](int number, const char* values = "{}", const std::string& who = kAnn) {
    return ask(protocol::debug::kDebugOperation, Value::map({{"op", number}, {"values", json(values)}}),
               who)["data"]["text"]
        .text();
  };
  EXPECT_NE(run(277, R"({"level": "3"})"), "") << "without a club";
  const std::string id = foundClub();
  const auto club = [&] { return *clubs().read(id); };

  EXPECT_EQ(run(277, R"({"level": "3"})"), "");
  EXPECT_EQ(info()["level"].integer(), 3);
  EXPECT_EQ(run(274, R"({"count": "2", "uid": "100"})"), "");
  ASSERT_EQ(club().applicants.size(), 2u);
  const std::size_t members = club().members.size();
  // Accepting one of the two debug applicants gives `members` + 1, and the three that 275 adds
  // make `members` + 4. Such applicants must be complete enough for the normal request to accept
  // them.
  EXPECT_EQ(code(kAgreeApply, Value::map({{"rid", club().applicants.begin()->first}})), 0);
  EXPECT_EQ(club().members.size(), members + 1);
  EXPECT_EQ(club().applicants.size(), 1u);
  EXPECT_EQ(run(275, R"({"count": "3", "uid": ""})"), "");
  EXPECT_EQ(club().members.size(), members + 4);
  EXPECT_EQ(run(276, R"({"count": "7", "rid": ""})"), "");
  EXPECT_EQ(club().members.at(kAnn).gifts, 7);
  join(id, kBob);
  run(278, "{}", kBob);
  EXPECT_EQ(club().leader(), kBob);

  ask(kTakeDailyGift);
  EXPECT_EQ(code(kTakeDailyGift, "{}"), codes::kAlreadyDone);
  // From here on something is used up, an operation restores it and it is used again: 423 brings
  // back the daily gift, 286 free reopenings, 287 the finish and 285 the new packs.
  run(423);
  EXPECT_EQ(code(kTakeDailyGift, "{}"), 0);

  for (int pack = 0; pack < 5; ++pack) ask(kOpenNewPack);
  ask(kReopenPack, R"({"index": 1})");
  run(286);
  EXPECT_GT(player().at("player.playerClub.playerTVInfo.free").integer(), 0);
  ask(kTolvekFinish);
  run(287);
  EXPECT_EQ(code(kTolvekFinish, "{}"), 0);
  run(285);
  EXPECT_EQ(code(kOpenNewPack, "{}"), 0);

  EXPECT_EQ(run(443, R"({"count": "3"})"), "");
  EXPECT_EQ(club().boss.point, "CB03");
  EXPECT_EQ(run(444, R"({"damage": "100"})"), "");
  EXPECT_NE(run(446, R"({"pointId": ""})").find("100"), std::string::npos);
  // With no fights left the refill by 445 can be seen. Then 442 and 441 run, after which the boss
  // is CB01 again and none counts as defeated.
  change(kAnn, [](PlayerData& data) { data.set("player.playerClub.clubBossInfo.challengeTimes.value", 0); });
  run(445);
  EXPECT_GT(ask(kBossEnter)["data"]["challengeTimes"]["value"].integer(), 0);
  run(442);
  run(441);
  EXPECT_EQ(club().boss.point, "CB01");
  EXPECT_TRUE(club().boss.defeated.empty());

  const std::size_t all = clubs().byLevel().size();
  EXPECT_EQ(run(271, R"({"count": "4"})"), "");
  EXPECT_EQ(clubs().byLevel().size(), all + 4);
  // 273 removes just the four clubs that 271 has made, and Ann's own club stays. 272 then ends
  // that one too: Cat, entered as an applicant by hand, gets the letter, and Bob loses his
  // membership.
  run(273);
  EXPECT_EQ(clubs().byLevel().size(), all);
  EXPECT_TRUE(clubs().read(id));
  change(kAnn, [&](PlayerData&) {
    Club asked = club();
    asked.applicants[kCat] = 1;
    clubs().keep(asked);
  });
  run(272);
  EXPECT_FALSE(clubs().read(id));
  EXPECT_EQ(lettersOf("Mail_Club_Closed", kCat), 1);
  EXPECT_EQ(player(kBob).at("player.clubId").text(), "");
}

TEST_F(ClubTest, OnlyTheLeaderAndEliteMembersAcceptApplicants) {
  const std::string id = foundClub();
  ASSERT_EQ(join(id, kBob), 0);
  EXPECT_EQ(code(kSetThreshold, R"({"type": 2, "level": 0, "combat": 0})"), 0);
  ASSERT_EQ(join(id, kCat), 0);
  // Listing the applicants, accepting and refusing them are tied to the same rank. Bob fails at
  // all three as an ordinary member, and Cat's application must survive this for his second try as
  // a helper.
  for (const int ask : {kAuditList.opcode, kAgreeApply.opcode, kRefuseApply.opcode})
    EXPECT_EQ(code(ask, Value::map({{"rid", kCat}}), kBob), kNotAllowed) << ask;
  EXPECT_EQ(player(kCat).at("player.clubId").text(), "");
  EXPECT_EQ(code(kChangePosition, Value::map({{"rid", kBob}, {"position", 2}})), 0);
  EXPECT_EQ(code(kAgreeApply, Value::map({{"rid", kCat}}), kBob), 0);
  EXPECT_EQ(player(kCat).at("player.clubId").text(), id);
  EXPECT_EQ(code(kChangePosition, Value::map({{"rid", kCat}, {"position", 2}})), 0);
  for (const char* who : {kAnn, kCat})
    EXPECT_EQ(code(kKickOut, Value::map({{"rid", who}}), kBob), kNotAllowed) << who << " leads, or helps like him";

  // The second round repeats the applications that `All` has just refused. They must be answered
  // with 0 again, so a refusal may leave nothing behind that looks like an open application.
  for (int times = 0; times < 2; ++times) {
    for (const int number : {10, 11}) EXPECT_EQ(join(id, anotherPlayer(number)), 0) << "also whoever was sent away";
    EXPECT_EQ(code(kRefuseApply, R"({"rid": "All"})", kBob), 0);
  }
}

TEST_F(ClubTest, MembersMayAskToLeadAfterAWeek) {
  ASSERT_EQ(join(server->game().get<Neighbours>().roleId(1), kAnn), 0);
  // Ann asks for position 1 for herself, in a club that a neighbour leads. She is refused on the
  // day she joins and again after six days, and gets it after seven.
  const auto askForKey = [this] { return code(kChangePosition, Value::map({{"rid", kAnn}, {"position", 1}})); };
  EXPECT_EQ(askForKey(), kTooNewToLead);
  pass(6);
  EXPECT_EQ(askForKey(), kTooNewToLead);
  EXPECT_EQ(info()["position"].integer(), 3);
  pass(1);
  EXPECT_EQ(askForKey(), 0);
  EXPECT_EQ(info()["position"].integer(), 1) << "nobody else could ask";
}

TEST_F(ClubTest, TheLeaderSendsThreeMailsADay) {
  foundClub();
  const auto write = [this] { return code(kSendMail, R"({"title": "x", "text": "Soup at eight."})"); };
  for (int letter = 1; letter <= 3; ++letter) EXPECT_EQ(write(), 0) << letter;
  EXPECT_EQ(write(), kNoMailsLeft);
  pass(1);
  EXPECT_EQ(write(), 0);
}

TEST_F(ClubTest, NobodyWaitsForADateThatAWrongClockHasSet) {
  foundClub();
  // Recruiting and training both begin at a time that lies thirty days ahead once the clock is set
  // back. Two hours of the right time must be enough for either to go on, instead of a month of
  // waiting.
  pass(30);
  EXPECT_EQ(code(kSendRecruit, "{}"), 0);
  EXPECT_EQ(code(kSendRecruit, "{}"), kTooSoon);
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
  clock.advance(-30 * 86400);
  server->poll();
  ask(kRequestPlayerInfo);
  clock.advance(2 * 3600);
  EXPECT_EQ(code(kSendRecruit, "{}"), 0);
  EXPECT_GT(ask(kTrainInfo)["data"]["training"]["spots"].at(0)["exp"].number(), 0);
}

/// A member who joined while the date was wrong hears all later news of the club, each once.
TEST_F(ClubTest, EachNewsIsToldOnceThoughTheDateWasWrong) {
  const std::string id = foundClub(kBob);
  constexpr int kYear = 400;
  // Ann joins 400 days in the future and the date then returns, so her time of joining lies ahead
  // of later news. Comparing times alone would hide the news from her for over a year.
  shiftDate(clock, kYear * 86400.0);
  pass(0);
  join(id, kAnn);
  shiftDate(clock, -kYear * 86400.0);
  pass(1);
  const auto newcomers = [this] {
    int count = 0;
    const Value news = ask(kClubInfo)["data"]["news"];
    for (const Value& line : news.items()) count += line["key"].view() == "Club_News_Join";
    return count;
  };
  // News that has been read isn't told again. This first call takes what has gathered so far, so
  // that each round of the loop finds exactly the one arrival of that day.
  newcomers();
  for (int number = 4; number <= 6; ++number) {
    pass(1);
    join(id, anotherPlayer(number));
    EXPECT_EQ(newcomers(), 1) << number;
  }
}

TEST_F(ClubTest, RenamingAClubCostsDiamonds) {
  foundClub();
  grant("IR_Diamond", 200);
  const std::int64_t prisms = held("IR_Diamond") - 100;
  EXPECT_NE(code(kChangeName, R"({"name": "The Wet Umbrellas"})"), 0) << "its name already";
  EXPECT_EQ(code(kChangeName, R"({"name": "The Wet UmbreIIas"})"), 0) << "a letter of its own name";
  EXPECT_EQ(held("IR_Diamond"), prisms);
  ASSERT_EQ(code(kChangeName, R"({"name": "The Dry Umbrellas"})"), 0);
  EXPECT_EQ(held("IR_Diamond"), prisms - 100);
  change(kAnn, [&](PlayerData& data) { spend(data, {{"IR_Diamond", prisms - 100}}); });
  EXPECT_EQ(code(kChangeName, R"({"name": "The Damp Umbrellas"})"), codes::kNotEnough);
  EXPECT_EQ(info()["name"].text(), "The Dry Umbrellas");
}

TEST_F(ClubTest, TheThirdDayInARowBringsAnotherGiftOnce) {
  foundClub();
  // The extra gift is refused on each day before the daily one is taken, even on the third. The
  // last round doesn't pass a day, so the extra gift is then taken on the third day itself.
  for (int day = 1; day <= 3; ++day) {
    EXPECT_EQ(code(kTakeThirdDayGift, "{}"), codes::kConditionMissing) << day;
    EXPECT_EQ(ask(kTakeDailyGift)["data"]["days"].integer(), day);
    if (day < 3) pass(1);
  }
  EXPECT_EQ(code(kTakeThirdDayGift, "{}"), 0);
  EXPECT_EQ(code(kTakeThirdDayGift, "{}"), codes::kConditionMissing);
  pass(1);
  EXPECT_EQ(ask(kTakeDailyGift)["data"]["days"].integer(), 1) << "it begins anew";
  EXPECT_EQ(code(kTakeThirdDayGift, "{}"), codes::kConditionMissing);
  pass(2);
  EXPECT_EQ(ask(kTakeDailyGift)["data"]["days"].integer(), 1) << "a day was missed";
  // The clock goes back a day and then returns. Neither the day before the last gift nor the day
  // of the gift itself gives another, so moving the date brings nothing.
  for (const int days : {-1, 1}) {
    clock.advance(days * 86400);
    server->poll();
    EXPECT_EQ(code(kTakeDailyGift, "{}"), codes::kAlreadyDone) << "that day was there";
  }
}

TEST_F(ClubTest, ExpBeyondALevelCountsForTheNext) {
  const std::string id = foundClub();
  const auto point = [&] {
    const ClubTechnologyList techs = technologyOf(server->game(), *clubs().read(id));
    const ClubTechPoint& one = *techs.getTechById("ClubTech_House")->getPointById("Club_Contribute_1");
    return std::tuple(one.getLevel(), one.getExp(), one.getUpgradeExp());
  };
  const std::int64_t needed = std::get<2>(point());
  change(kAnn, [&](PlayerData&) {
    Club club = *clubs().read(id);
    // 20 exp are missing at level 1. The donation gives 50: 20 complete the level, and the other
    // 30 have to appear at level 2 instead of being lost.
    const Value almost = Value::map({{"level", 1}, {"exp", needed - 20}});
    club.techs =
        Value::map({{"ClubTech_House", Value::map({{"points", Value::map({{"Club_Contribute_1", almost}})}})}});
    clubs().keep(club);
  });
  grant("IR_Gold", 3000);
  ASSERT_EQ(code(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1",
                              "donation": "ClubDonation_1"})"),
            0);
  EXPECT_EQ(std::get<0>(point()), 2);
  EXPECT_EQ(std::get<1>(point()), 30) << "of the 50";
}

/// Records of clubs that servers have stored must still be read, whatever their members are called in the code.
TEST_F(ClubTest, RecordsKeepTheKeysUnderWhichTheyAreStored) {
  // The record is read and written again and must come out equal. A key that the code no longer
  // knows would be dropped or renamed and spoil the comparison. Numbers such as 13 for `expToday`
  // and 14 for `mails` differ, so swapped fields would show up too.
  const Value club = json(R"({"id": "1_1", "name": "Owls", "icon": "clubIcon1", "manifesto": "Tea",
      "door": {"type": 2, "level": 3, "combat": 4}, "members": {"1_1": {"position": 1, "joined": 5, "gifts": 6,
      "giftsBefore": 7}}, "asking": {"2_1": 8}, "askingKey": {"3_1": 9}, "techs": {}, "recommend": "Club_Jump_2",
      "recruitTime": 10, "welcomeIndex": 0, "welcome": "Hello", "day": 12, "expToday": 13, "mails": 14,
      "givers": {"Club_Jump_2": {"1_1": 15}}, "week": {"clubDonate": {"1_1": 16}}, "weeksBefore": {"1": {"clubDonate": 17}},
      "log": [{"time": 18, "key": "Club_News_Join", "params": {}}],
      "training": {"cheers": 19, "star": "1_1", "cheered": {"1_1": ["2_1"]}, "speeds": [{"since": 20, "percent": 21}]},
      "giant": {"point": "CB02", "hp": 22, "hpMax": 23, "since": 24, "paper": 25, "paperTaken": 26, "held": 27,
      "damage": {"1_1": 28}, "cameToday": {"1_1": 29}, "rival": "n1_1", "rivalBest": ["n2_1"],
      "fallen": {"CB01": {"time": 30, "hpMax": 31, "paper": 32, "damage": {"1_1": 33}, "rival": "n1_1", "rivalTime": 34}},
      "roundSince": 35}})");
  EXPECT_EQ(writeFields(readFields<Club>(club)), club);
  const Value week = json(R"({"number": 1, "decided": true, "leagues": {"1_1": 1}, "left": {"2_1": "1_1"},
      "tables": {"1": [{"clubId": "1_1", "clubName": "Owls", "icon": "clubIcon1", "rank": 1, "score": 2}]}})");
  EXPECT_EQ(writeFields(readFields<ClubArenaWeek>(week)), week);
  // This record lacks two of the keys above. Reading it must succeed and keep the values that it
  // has, instead of losing the whole week.
  const auto earlier = readFields<ClubArenaWeek>(json(R"({"number": 1, "decided": true, "leagues": {"1_1": 1}})"));
  EXPECT_TRUE(earlier.decided);
  EXPECT_EQ(earlier.leagues.at("1_1"), 1) << "of a server that did not store `left` and `tables` yet";
}

}  // namespace
}  // namespace qel
