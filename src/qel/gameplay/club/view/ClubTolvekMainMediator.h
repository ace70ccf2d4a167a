#pragma once

#include <string>
#include <vector>

#include "engine/Clip.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"
#include "qel/gameplay/club/view/ClubScreen.h"

namespace qel {

/// Tolvek's Trunk, with five orbs that circle Tolvek. When the player opens a pack, they spin until each bursts into a
/// gem. A tap makes that faster, and the player can choose to skip it.
class ClubTolvekMainMediator : public ClubScreen {
 public:
  using ClubScreen::ClubScreen;
  void enterWithData();
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  // --- the screen
  void showSaying();
  void showAnnounces(bool first);
  void addAnnounce(const ClubTolvekSystem::Announce& one);
  void refresh();
  void openPack(bool continued);

  // --- the opening animation
  void buildScene();
  void resetMainAnimInfo();
  void runOpenAnim(const TolvekPack& pack);
  void skipOpenAnim(TolvekPack pack);
  void prepareGems(const TolvekPack& pack);
  void prepareRewards(const TolvekPack& pack);
  void prepareButtons();
  /// Runs `work` when the clip reaches the frame, as long as the result is open.
  void atFrame(Clip& clip, float frame, std::function<void()> work);
  void setResultSpeed(float speed);
  void showGem(int place, int quality);
  void fillRewards(const TolvekPack& pack);
  void finishOpening();
  /// Closes the result. After the last pack opens the list of today's packs.
  void closeOrShowPacks();
  void closeResult();
  void darken(bool dark);
  void eachOrb(const std::function<void(Clip& orb, int number)>& work);
  void spin(float speed, bool blurred);
  void showOrbs(bool shown);
  /// Covers the screen with an invisible button that takes all touches.
  Node& cover(const char* name, std::function<void()> tapped);
  void uncover(const char* name);

  ClubTolvekSystem& _system = get<ClubTolvekSystem>();
  Clip* _scene = nullptr;
  Clip* _result = nullptr;
  // The pack that is being opened.
  TolvekPack _pack;
  // From the tap on the button until the pack's rewards are shown.
  bool _opens = false;
  // From the server's answer until the pack's rewards are shown: the animation runs.
  bool _running = false;
  // A tap has made the opening faster.
  bool _spedUp = false;
  // The scene is moved by kCloser.
  bool _isClose = false;
  // The speed of the orbs before a tap makes them faster.
  float _orbSpeed = 1;
  // Packs that are left to open after this one.
  int _leftAfter = 0;
  // The number of announcements that were shown.
  std::size_t _newest = 0;
  std::vector<Connection> _frames;
};

}  // namespace qel
