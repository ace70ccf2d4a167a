/*
 * Drives HeritageSystem through a TestClient: a test prepares the player's saved fields, sends
 * requests or writes fields directly, and reads the outcome from the client's systems and models.
 * Each request is followed by client.run(1) before its effect is checked. The first test follows
 * one hall from locked to a raised skill, while the second asks for the hall's task again and
 * again and watches a mail counter.
 */
#include <gtest/gtest.h>

#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(HeritageSystem, OpensAHallPlacesAMaskAndUnlocksItsSkill) {
  TestClient client(newPlayer()
                        .with("player.level", 42)
                        .with("player.develop.heroes.H002.star", 4)
                        .withItem("IR_Gold", 10'000'000)
                        .withItem("IM_FH002", 20)
                        .withItem("IM_Potential", 50));
  HeritageSystem& system = client.client().get<HeritageSystem>();
  const HeritageHallModel& hall = *system.getHallById("Hall001");
  // Asks the system anew on each call, because the tag changes twice: off while the hall is
  // locked, on once it is open, off again when a mask hangs in the slot.
  const auto news = [&] { return system.hasNewOpenTagBySlot("Hall001", "Hall001_S1"); };
  EXPECT_TRUE(system.hasHallRedPoint("Hall001"));
  EXPECT_FALSE(news());
  system.requestUnLockHeritage("Hall001");
  client.run(1);
  EXPECT_TRUE(news() && system.hasRedPointBySlot("Hall001", "Hall001_S1"));

  // Copied before the mask is placed, so that the later comparison has the old number.
  const double combat = client.client().get<HeroSystem>().getHeroById("H002")->getCombat();
  system.requestChangeHeritageHero("Hall001", "Hall001_S1", "Heritage_H002");
  client.run(1);
  EXPECT_GT(client.client().get<HeroSystem>().getHeroById("H002")->getCombat(), combat);
  EXPECT_FALSE(news());
  std::string bonuses;
  for (const HeritageBonusModel& bonus : hall.getSlotById("Hall001_S1")->getBonusList())
    bonuses += system.getBonusDesc(bonus) + "\n";
  // The text must match exactly, including the order of the bonuses. The 4 stars come from the
  // player prepared above.
  EXPECT_EQ(bonuses,
            "Masks hung in all halls: 1 (+3%)\n"
            "Brenic has 4 stars (+4%)\n"
            "Brenic has yet to reach Green (+0.5%)\n");

  const std::string slots = "player.develop.inheritanceMuseumData.Hall001.slots.Hall001_";
  // The hall's skill needs three masks.
  client.player().set(slots + "S2.heroId", "Heritage_H008");
  client.player().set(slots + "S3.heroId", "Heritage_H011");
  client.run(1);
  system.requestUpHeritageSkill("Hall001");
  client.run(1);
  EXPECT_EQ(hall.getSkill().getLevel(), 1);
  EXPECT_EQ(system.getFlagName(hall.getSkill().getTag().front()), "Dragon");
}

/// The value that a hall must reach is a goal in a row of "Activity". Reaching it is paid once, by mail.
TEST(HeritageSystem, PaysForTheGoalOfAHallOnce) {
  TestClient client(newPlayer()
                        .with("player.level", 42)
                        .with("player.develop.inheritanceMuseumData.Hall001.status", 1)
                        .with("player.develop.heroes.H002.star", 7));
  // With the goal set to 1, the single mask hung below is enough to leave kProgress.
  const ChangedFields cheap("Activity", "Heritage_Hall001", "TimeFactor",
                            Value::map({{"inheritPoint", "Hall001"}, {"value", 1}}));
  const auto mails = [&] { return client.player().secret("mails.last").integer(); };
  // The callback fills a local by reference, so the client has to run before the lambda returns;
  // otherwise the status of an empty task would come back.
  const auto status = [&] {
    HeritageTask first;
    client.client().get<HeritageSystem>().requestGetHeritageTask(
        [&](const std::vector<HeritageTask>& tasks) { first = tasks.at(0); });
    client.run(1);
    return first.status;
  };
  const std::int64_t before = mails();
  EXPECT_EQ(status(), HeritageTask::Status::kProgress);
  client.player().set("player.develop.inheritanceMuseumData.Hall001.slots.Hall001_S1.heroId", "Heritage_H002");
  EXPECT_EQ(status(), HeritageTask::Status::kTimed);
  // Asking a second time must not send another mail, hence the difference of exactly one below.
  EXPECT_EQ(status(), HeritageTask::Status::kTimed);
  EXPECT_EQ(mails(), before + 1);
}

}  // namespace
}  // namespace qel
