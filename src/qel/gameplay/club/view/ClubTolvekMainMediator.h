#pragma once

#include <string>
#include <vector>

#include "engine/Clip.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"
#include "qel/gameplay/club/view/ClubScreen.h"

namespace qel {

/// The screen of Tolvek's Trunk, with five orbs that circle the hero Tolvek. When the player opens a pack, the orbs
/// spin until each bursts into a gem. A tap makes this animation faster, and the player can switch it off.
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
  /// Opens the next pack. `continued` is true when the player taps on from the result of the pack before.
  void openPack(bool continued);

  // --- the opening animation
  void buildScene();
  void resetMainAnimInfo();
  void runOpenAnim(const TolvekPack& pack);
  void skipOpenAnim(TolvekPack pack);
  void prepareGems(const TolvekPack& pack);
  void prepareRewards(const TolvekPack& pack);
  void prepareButtons();
  /// Runs `work` when the clip reaches the frame, unless the result is closed before.
  void atFrame(Clip& clip, float frame, std::function<void()> work);
  void setResultSpeed(float speed);
  void showGem(int place, int quality);
  void fillRewards(const TolvekPack& pack);
  void finishOpening();
  /// Closes the result. If that was the last pack, opens the list of today's packs.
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
  // True from the tap on the button until the rewards of the opened pack are shown.
  bool _opens = false;
  // True while the opening animation runs: from the server's answer until the rewards of the pack are shown.
  bool _running = false;
  // A tap has made the opening animation faster.
  bool _spedUp = false;
  // The scene has moved by kCloser, as it does while a pack opens.
  bool _isClose = false;
  // The speed of the orbs before a tap makes them faster.
  float _orbSpeed = 1;
  // How many packs the player can still open after the present one.
  int _leftAfter = 0;
  // How many announcements were shown so far.
  std::size_t _shownAnnouncements = 0;
  // What atFrame() still has to run. All of it is dropped when the result closes.
  std::vector<Connection> _frames;
};

}  // namespace qel
