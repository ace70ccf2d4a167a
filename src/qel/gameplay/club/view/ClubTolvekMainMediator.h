#pragma once

#include <string>
#include <vector>

#include "engine/Clip.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"
#include "qel/gameplay/club/view/ClubRoom.h"

namespace qel {

/// Tolvek sits in his trunk, and five lanterns circle him. Whoever opens a pack sees them spin until they burst, each
/// into a bead. A tap makes it faster; who has chosen so sees the beads at once.
class ClubTolvekMainMediator : public ClubRoom {
 public:
  using ClubRoom::ClubRoom;
  void enterWithData();
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  // --- the screen
  void speak();
  void showAnnounces(bool first);
  void addAnnounce(const ClubTolvekSystem::Announce& one);
  void refresh();
  void openPack(bool continued);

  // --- the show
  void buildScene();
  void resetMainAnimInfo();
  void runOpenAnim(const TolvekPack& pack);
  void skipOpenAnim(TolvekPack pack);
  void prepareBeads(const TolvekPack& pack);
  void prepareRewards(const TolvekPack& pack);
  void prepareButtons();
  /// While the result is shown.
  void atFrame(Clip& clip, float frame, std::function<void()> work);
  void setResultSpeed(float speed);
  void showGem(int place, int quality);
  void fillRewards(const TolvekPack& pack);
  void presented();
  /// After the last pack, to all that the day has brought.
  void goOn();
  void closeResult();
  void darken(bool dark);
  void eachOrb(const std::function<void(Clip& orb, int number)>& work);
  void spin(float speed, bool blurred);
  void showOrbs(bool shown);
  /// Takes all touches of the screen; the first tap is told.
  Node& cover(const char* name, std::function<void()> tapped);
  void uncover(const char* name);

  ClubTolvekSystem& _system = get<ClubTolvekSystem>();
  Clip* _scene = nullptr;
  Clip* _result = nullptr;
  // That is being opened.
  TolvekPack _pack;
  // From the tap until all that is in it is shown.
  bool _opens = false;
  // The same from the server's answer on: the show runs.
  bool _running = false;
  // A tap has made the opening faster.
  bool _spedUp = false;
  // The scene, since a pack opened.
  bool _isClose = false;
  // Without the tap
  float _orbSpeed = 1;
  // Packs, once this one is open.
  int _leftAfter = 0;
  // Finds that the feed has shown.
  std::size_t _newest = 0;
  std::vector<Connection> _frames;
};

}  // namespace qel
