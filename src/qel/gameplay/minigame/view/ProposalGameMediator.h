#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/proposal/ProposalGame.h"
#include "qel/gameplay/minigame/view/FieldThings.h"

namespace qel {

class ActivityTask;
class Figure;
class MiniGameActivity;
class MiniGameHost;

/// The screen of Bouquets. What the player catches fills a vase, which stands for the sum of all his plays. Beside the
/// vase are the boxes with the activity's rewards.
class ProposalGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  const MiniGameActivity* activity() const;
  void addFigures();
  MiniGamePlay& makePlay(int seed);
  void resetGame();
  void showPlaying(bool playing);
  void onClickRole();
  void onTouchField(Vec2 at);
  void fly(Vec2 from, const ProposalGame::Catch& caught);
  void show(float seconds);
  void showBubbles();
  void showLights();
  void showLove(bool love);
  void refreshTipText();
  void refreshBoxPanel();
  void bindBox(std::size_t place);
  void onClickBox(std::size_t place);
  void showPreview(std::size_t place);
  const ActivityTask* taskOf(std::size_t place) const;
  void fillVase();

  MiniGameHost* _host = nullptr;
  std::string _activityId;
  // Hero ids of the star on the stage and of her partner.
  std::vector<std::string> _pair;
  std::unique_ptr<ProposalGame> _game;
  std::unique_ptr<FieldThings> _bubbles;
  // The flowers in the vase, from its bottom up.
  std::vector<Node*> _flowers;
  // The hearts before the star's eyes during full love.
  std::vector<Node*> _hearts;
  Figure* _role = nullptr;
  bool _isFullLove = false, _ended = false;
  int _nextTip = 0;
};

}  // namespace qel
