/*
 * Lists the memories as cards with a small picture of their scene, and plays the stories of a card
 * when it is tapped. Cards are built once and found again by memory id, while refreshView() sets
 * what depends on the status. A memory is locked, ready to be watched for the first time, or
 * already opened; the first full viewing sends the request that opens it, and the answer refreshes
 * the cards.
 */
#include "qel/gameplay/collection/view/CollectionMemoryMediator.h"

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

void CollectionMemoryMediator::setupView() {
  Node& list = view().child<ScrollView>("list").content();
  for (const CollectionMemory& memory : get<CollectionSystem>().getCollection().getMemoryList()) {
    Node& card = list.add(child("memory").clone());
    card.setVisible(true).setName(memory.id);
    // Describes a screen with a single "dialogue" view of the scene named in the row, which
    // buildLayout() then turns into nodes.
    const Value scene = Value::map(
        {{"panel", ""},
         {"size", Value::list({1136, 640})},
         {"children",
          Value::list({Value::map({{"place", ""}, {"scene", memory.config["Img"]}, {"view", "dialogue"}})})}});
    Node& picture = card.child("picture");
    // The frame is as large as a whole screen, scaled down to fit into the picture.
    Node& frame = picture.make<Node>();
    frame.setSize({1136, 640});
    // The scale comes from the width alone: a picture 284 wide gives 284 / 1136 = 0.25, and the
    // frame is then 160 high. The picture should keep the proportions of 1136 to 640, or the frame
    // won't match its height.
    frame.setPosition(picture.size().width / 2, picture.size().height / 2).setScale(picture.size().width / 1136);
    frame.add(buildLayout(scene, "CollectionMemoryView"));
    card.child<Label>("title").setText(text(memory.config["Title"].view()));
    onTap(card, [this, id = memory.id] { watch(id); });
  }
  refreshView();
}

void CollectionMemoryMediator::playAppearAnim() {
  qel::adjustLayout(view());
  Movements::riseInTurn(view().child<ScrollView>("list").content());
}

void CollectionMemoryMediator::refreshView() {
  const Collection& book = get<CollectionSystem>().getCollection();
  for (const CollectionMemory& memory : book.getMemoryList()) {
    Node& card = view().child<ScrollView>("list").content().child(memory.id);
    // kLock turns the picture gray and shows the condition that is still to be met. kUnlock means
    // that the memory has been opened before, so the text offers to watch it again; the remaining
    // status offers the first viewing.
    const CollectLockType status = book.getMemoryStatus(memory);
    card.child("picture").setGray(status == CollectLockType::kLock);
    card.child("lock").setVisible(status == CollectLockType::kLock);
    card.child<Label>("state").setText(
        status == CollectLockType::kLock
            ? SystemKeeper(world()).isConditionReached(memory.config["Condition"]).tip
            : text(status == CollectLockType::kUnlock ? "Collect_Memory_Again" : "Collect_Memory_Play"));
  }
}

void CollectionMemoryMediator::watch(const std::string& memoryId) {
  const Collection& book = get<CollectionSystem>().getCollection();
  const CollectionMemory& memory = *book.getMemoryById(memoryId);
  // The status is taken before the story starts and handed to the callback, so what happens at the
  // end depends on how the memory stood when it was tapped.
  const CollectLockType status = book.getMemoryStatus(memory);
  // A locked card can still be tapped; it answers with the same condition text that its label
  // shows.
  if (status == CollectLockType::kLock)
    return showTip(SystemKeeper(world()).isConditionReached(memory.config["Condition"]).tip);
  StoryAgent::Names scenes;
  for (const Value& name : memory.config["Story"].items()) scenes.push_back(name.text());
  // Plays the scenes in the order of the row. The callback for the end comes first in the
  // arguments, but the last argument, which prepares a scene, does its work earlier.
  get<StoryDirector>().getStoryAgent().play(scenes, bind([this, memoryId, status](StoryContext*) {
                                              // The memory has put on its own music, so the music
                                              // of the current scene is started again before
                                              // anything else, for a repeated viewing too.
                                              get<Audio>().playMusic(client().scene().getCurrentMusicId());
                                              // A memory that was already open needs no request,
                                              // so watching it again ends here.
                                              if (status == CollectLockType::kUnlock) return;
                                              get<CollectionSystem>().requestOpenMemory(
                                                  memoryId, bind([this] {
                                                    refreshView();
                                                    // Opening a memory may change the player's combat
                                                    // value, so it is checked once the request has been
                                                    // answered.
                                                    get<DevelopSystem>().checkCombatChange(*this);
                                                  }));
                                            }),
                                            // Some scenes belong to a battle. There is none here, so they get their
                                            // background and music from the row.
                                            [&audio = get<Audio>(), row = memory.config](StoryContext& scene) {
                                              scene.setVar("place", row["Img"]);
                                              scene.setVar("isMemory", true);
                                              audio.playMusic(row["BGMusic"].text());
                                            });
}

}  // namespace qel
