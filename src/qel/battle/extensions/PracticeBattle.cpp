#include "qel/battle/extensions/PracticeBattle.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/LessonRecords.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/BattleBuilder.h"

namespace qel {

namespace {

// Milliseconds between a mistake and the next try, and between the last move and the end of the lesson.
constexpr double kPause = 1000;

struct Move {
  record::Exercise exercise;
  bool withPrevious = false;
  double energy = 0;
};

/// The logic of a lesson. Nobody can lose it: after a mistake the player begins again, and after each combo weak
/// fighters are healed.
class LessonLogic : public BattleLogic {
 public:
  LessonLogic(std::unique_ptr<BattleLogic> battle, std::vector<Move> moves, std::string text)
      : _real(std::move(battle)), _moves(std::move(moves)), _text(std::move(text)) {
    _comboEnded = this->battle().events.comboEnded.connect([this](BattlePlayer& player) { onComboEnded(player); });
  }

  void start() override { _real->start(); }
  void step() override {
    _real->step();
    if (result() || !battle().isFighting()) return;
    const bool open = core().phase() == DualPlayerLogic::Phase::Open;
    if (_done == _moves.size()) {
      if (open && battle().time() >= _waitUntil) finish({kLessonDone, kBattleSideA, {}});
      return;
    }
    if (!_trying) {
      if (open && battle().time() >= _waitUntil) beginTry();
      return;
    }
    expect();
    for (Expected& expected : _expected)
      if (const double limit = _moves[expected.move].exercise.timeout;
          limit > 0 && battle().time() - expected.since > limit)
        return failTry("timeout");
  }

  Outcome input(const BattleInput& input) override {
    if (input.player != own().id()) return _real->input(input);
    // Looked up before the battle takes the input, because a card that was played is gone.
    const std::optional<std::size_t> move = moveMadeBy(input);
    const Outcome outcome = _real->input(input);
    if (!outcome) return outcome;
    if (move) {
      recordEvent(record::EndExercise{_moves[*move].exercise.id, true, {}});
      std::erase_if(_expected, [&](const Expected& one) { return one.move == *move; });
      ++_done;
      // The next move is expected at once, because time may stand still until it is made.
      expect();
      if (_done == _moves.size()) _waitUntil = battle().time() + kPause;
    } else if (isWrong(input)) {
      recordEvent(record::WrongMove{whatIsDue(input)});
      if (_done > 0) failTry("other");
    }
    return outcome;
  }

  Outcome isOperationEnabled(std::string_view player, std::string_view op) const override {
    return _real->isOperationEnabled(player, op);
  }
  bool finish(BattleResult result) override { return _real->finish(std::move(result)); }
  const std::optional<BattleResult>& result() const override { return _real->result(); }
  DualPlayerLogic& core() override { return _real->core(); }

 private:
  struct Expected {
    std::size_t move;
    double since;
  };

  BattleContext& battle() { return _real->core().battle(); }
  BattlePlayer& own() { return battle().player(kBattleSideA); }
  template <class E>
  void recordEvent(E event) {
    battle().recorder.record(kBRGuideLine, std::move(event));
  }

  /// The index of the move that this input makes, or no value. Of several the one that was asked for first.
  std::optional<std::size_t> moveMadeBy(const BattleInput& input) {
    for (const Expected& expected : _expected)
      if (fulfils(_moves[expected.move].exercise, input)) return expected.move;
    return {};
  }

  bool fulfils(const record::Exercise& exercise, const BattleInput& input) {
    if (!isAskedFor(input, exercise)) return false;
    const ComboScheduler* combo = core().combo();
    if (exercise.type == "BreakCombo") return combo && &combo->player() != &own();
    if (exercise.type != "SkillCard") return true;
    const Unit* actor = own().fighter(input.actor);
    const SkillCard* card = actor ? actor->card(input.idx) : nullptr;
    return card && (exercise.cost <= 0 || card->actualCost() == exercise.cost) &&
           (!exercise.perfect || (combo && combo->gradeNow() == ComboGrade::Perfect));
  }

  /// Whether an input that makes no move is a mistake. After the last move no input is one.
  bool isWrong(const BattleInput& input) const {
    if (_done == _moves.size()) return false;
    return input.op.starts_with("Exert") || (input.op == BattleOp::kSwitchTarget && asksForTarget());
  }

  /// What the player should have done in place of this input, for record::WrongMove.
  std::string whatIsDue(const BattleInput& instead) const {
    if (!_trying) return "Nothing";
    if (_expected.empty()) return "Light";
    const record::Exercise& due = _moves[_expected.front().move].exercise;
    return due.perfect && instead.op == BattleOp::kExertSkill ? "Gold" : due.type;
  }

  bool asksForTarget() const {
    return std::ranges::any_of(_moves, [](const Move& move) { return move.exercise.type == "SwitchTarget"; });
  }

  void beginTry() {
    _trying = true;
    _done = _nextMove = 0;
    _expected.clear();
    std::vector<record::Exercise> exercises;
    for (const Move& move : _moves) exercises.push_back(move.exercise);
    recordEvent(record::ShowExercises{std::move(exercises), _text});
    // Without a target the battle aims at the nearest enemy again.
    if (asksForTarget()) own().setTarget(nullptr);
    refill();
  }

  /// Fills up energy and rage, so that the player doesn't have to wait, unless the lesson teaches to wait for energy.
  void refill() {
    if (_moves.front().energy <= 0) {
      own().setEnergy(own().energyCapacity());
      own().recordEnergyStatus();
    }
    const bool needsRage = std::ranges::any_of(_moves, [](const Move& move) {
      return move.exercise.type == "UniqueSkill" || move.exercise.type == "BreakCombo";
    });
    for (Unit* unit : own().fighters()) {
      if (!needsRage) break;
      unit->rage.setPoints(unit->rage.maximum());
      battle().record(*unit, record::SynRp{unit->rage.points(), 0, 0});
    }
    dealNeededCards();
  }

  /// Deals cards with the costs that the moves ask for, because they might never be drawn. If moves name no fighter,
  /// each card goes to another one.
  void dealNeededCards() {
    std::size_t turn = 0;
    for (const Move& move : _moves) {
      const double cost = move.exercise.cost;
      if (cost <= 0) continue;
      Unit* named = own().fighter(move.exercise.fighter);
      Unit& unit = named ? *named : *own().fighters()[turn++ % own().fighters().size()];
      if (std::ranges::any_of(unit.cards, [&](const auto& card) {
            return card && card->checkAvailability() && card->skill.cost == cost;
          }))
        continue;
      const auto& skills = unit.data().skills;
      const auto skill =
          std::ranges::find_if(skills, [&](const SkillData& one) { return isCardSkill(one.kind) && one.cost == cost; });
      if (skill != skills.end()) renewSkillCard(battle(), unit, *skill, spareWindow(unit));
    }
  }
  /// A window whose card no move asks for.
  int spareWindow(const Unit& unit) const {
    for (int window = 1; window <= static_cast<int>(unit.cards.size()); ++window) {
      const SkillCard* card = unit.card(window);
      if (!card ||
          std::ranges::none_of(_moves, [&](const Move& move) { return move.exercise.cost == card->skill.cost; }))
        return window;
    }
    return 1;
  }

  void onComboEnded(const BattlePlayer& player) {
    for (const BattlePlayer* side : battle().players())
      for (Unit* unit : side->fighters())
        if (unit->health.ratio() < 0.5) battle().health().applyRecovery(*unit, unit->health.maximum());
    if (player.side() != kBattleSideA || !_trying || _done == _moves.size()) return;
    // A player who stops in the middle begins again. One who hasn't made a move yet may have used up what the first
    // move needs.
    _done > 0 ? failTry("ended") : refill();
  }

  void expect() {
    while (_nextMove < _moves.size()) {
      const Move& move = _moves[_nextMove];
      const bool first = _expected.empty() && _done == _nextMove;
      if (!first && !(move.withPrevious && !_expected.empty())) return;
      if (own().energy() < move.energy) return;
      _expected.push_back({_nextMove++, battle().time()});
      recordEvent(record::ExpectExercise{move.exercise.id});
    }
  }

  void failTry(std::string_view reason) {
    for (const Expected& expected : _expected)
      recordEvent(record::EndExercise{_moves[expected.move].exercise.id, false, std::string(reason)});
    _expected.clear();
    _trying = false;
    _done = 0;
    _waitUntil = battle().time() + kPause;
  }

  std::unique_ptr<BattleLogic> _real;
  std::vector<Move> _moves;
  std::string _text;
  std::vector<Expected> _expected;
  // The number of moves that the player has made in this try, and the index of the next move to ask for.
  std::size_t _done = 0, _nextMove = 0;
  bool _trying = false;
  // Battle time at which the next try begins, or the lesson ends.
  double _waitUntil = 0;
  Connection _comboEnded;
};

}  // namespace

bool isAskedFor(const BattleInput& input, const record::Exercise& exercise) {
  const auto isFor = [&](const std::string& fighter) {
    return exercise.fighter.empty() || exercise.fighter == fighter;
  };
  if (exercise.type == "SwitchTarget")
    return input.op == BattleOp::kSwitchTarget &&
           std::ranges::any_of(exercise.cells, [&](int cell) { return std::abs(cell) == std::abs(input.cell); });
  // A hero card has the id of the fighter that it brings.
  if (exercise.type == "HeroCard") return input.op == BattleOp::kSpawnUnit && isFor(input.id);
  return input.op == (exercise.type == "SkillCard" ? BattleOp::kExertSkill : BattleOp::kExertUniqueSkill) &&
         isFor(input.actor);
}

BattleSetup practiceBattle(World& world, RowOf<"StagePracticePoint"> point, const std::string& playerId) {
  const BattleBuilder builder(world);
  BattleSetup setup =
      builder.battle(point["StageBattleConfig"].text(), point["BattleMatrix"].text(), point["VictoryConditions"]);
  setup.isPve = true;

  PlayerSetup own;
  own.id = playerId;
  for (const ComboRecipe& recipe : comboRecipes()) own.comboSeqs.push_back(recipe.costs);
  WaveData& wave = own.waves.emplace_back();
  const Value& formation = point["Formation"];
  for (std::size_t i = 0; i < formation.size(); ++i) {
    std::optional<UnitData> hero = builder.enemy("StageEnemy", formation.at(i)["id"].text());
    if (!hero) continue;
    hero->id = "a" + std::to_string(wave.formation.size() + 1);
    hero->hp *= formation.at(i)["health"].number(1);
    wave.formation.push_back({{static_cast<int>(i) + 1}, *std::move(hero)});
  }
  builder.setPlayedByHand(own, point["PlayerAiRules"]);
  builder.setPlayers(setup, std::move(own), builder.opponents(point));
  return setup;
}

BattleSimulator::Wrap lessonOf(RowOf<"StagePracticePoint"> point) {
  std::vector<Move> moves;
  for (const Value& row : point["Moves"].items()) {
    Move& move =
        moves.emplace_back(Move{readFields<record::Exercise>(row), row["with"].integer() != 0, row["energy"].number()});
    move.exercise.id = "move" + std::to_string(moves.size());
  }
  if (moves.empty()) return {};
  return [moves, text = point["Steps"].text()](std::unique_ptr<BattleLogic> battle) {
    return std::make_unique<LessonLogic>(std::move(battle), moves, text);
  };
}

}  // namespace qel
