#include "qel/battle/extensions/PracticeBattle.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/LessonRecords.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/BattleBuilder.h"

namespace qel {

namespace {

constexpr double kBreath = 1000;  // between a miss and the next try, and before the curtain

struct Move {
  record::Exercise exercise;
  bool together = false;
  double energy = 0;
};

class LessonLogic : public BattleLogic {
 public:
  LessonLogic(std::unique_ptr<BattleLogic> battle, std::vector<Move> moves, std::string text)
      : _real(std::move(battle)), _moves(std::move(moves)), _text(std::move(text)) {
    _comboEnded = this->battle().events.comboEnded.connect([this](BattlePlayer& player) {
      // Whoever stops in the middle begins again.
      if (player.side() == kBattleSideA && _done > 0 && _done < _moves.size()) miss({});
    });
  }

  void start() override { _real->start(); }
  void step() override {
    _real->step();
    if (result() || !battle().isFighting()) return;
    const bool open = core().phase() == DualPlayerLogic::Phase::Open;
    if (_done == _moves.size()) {
      if (open && battle().time() >= _wait) finish({"LESSON_DONE", kBattleSideA, {}});
      return;
    }
    if (!_trying) {
      if (open && battle().time() >= _wait) begin();
      return;
    }
    expect();
    for (Expected& expected : _expected)
      if (const double limit = _moves[expected.move].exercise.timeout;
          limit > 0 && battle().time() - expected.since > limit)
        return miss("timeout");
  }

  Outcome input(const BattleInput& input) override {
    const Outcome outcome = _real->input(input);
    if (!outcome || !_trying || input.player != own().id() || input.op == "Auto") return outcome;
    const std::string meant = input.detail[record::kExercise].text();
    const auto expected = std::find_if(_expected.begin(), _expected.end(), [&](const Expected& one) {
      return _moves[one.move].exercise.id == meant && fits(_moves[one.move].exercise.type, input.op);
    });
    if (expected != _expected.end()) {
      tell(record::EndExercise{meant, true, {}});
      _expected.erase(expected);
      ++_done;
      if (_done == _moves.size()) _wait = battle().time() + kBreath;
    } else if (_done > 0 && input.op.starts_with("Exert")) {
      miss("other");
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
  void tell(E event) {
    battle().recorder.record(kBRGuideLine, std::move(event));
  }

  static bool fits(std::string_view type, std::string_view op) {
    if (type == "SkillCard") return op == "ExertSkill";
    if (type == "HeroCard") return op == "SpawnUnit";
    return type == "SwitchTarget" ? op == "SwitchTarget" : op == "ExertUniqueSkill";
  }

  /// Everything stands ready: nobody waits for light or flair, unless that is what the lesson is about.
  void begin() {
    _trying = true;
    _done = _next = 0;
    _expected.clear();
    bool unique = false;
    std::vector<record::Exercise> exercises;
    for (const Move& move : _moves) {
      exercises.push_back(move.exercise);
      unique |= move.exercise.type == "UniqueSkill" || move.exercise.type == "BreakCombo";
    }
    tell(record::ShowExercises{std::move(exercises), _text});
    if (_moves.front().energy <= 0) {
      own().setEnergy(own().energyCapacity());
      own().recordEnergyStatus();
    }
    for (Unit* unit : own().fighters()) {
      if (!unique) break;
      unit->rage.setPoints(unit->rage.maximum());
      battle().record(*unit, record::SynRp{unit->rage.points(), 0, 0});
    }
  }

  void expect() {
    while (_next < _moves.size()) {
      const Move& move = _moves[_next];
      const bool first = _expected.empty() && _done == _next;
      if (!first && !(move.together && !_expected.empty())) return;
      if (own().energy() < move.energy) return;
      _expected.push_back({_next++, battle().time()});
      tell(record::ExpectExercise{move.exercise.id});
    }
  }

  void miss(const std::string& reason) {
    for (const Expected& expected : _expected)
      tell(record::EndExercise{_moves[expected.move].exercise.id, false, reason});
    _expected.clear();
    _trying = false;
    _done = 0;
    _wait = battle().time() + kBreath;
  }

  std::unique_ptr<BattleLogic> _real;
  std::vector<Move> _moves;
  std::string _text;
  std::vector<Expected> _expected;
  std::size_t _done = 0, _next = 0;
  bool _trying = false;
  double _wait = 0;
  Connection _comboEnded;
};

}  // namespace

BattleSetup practiceBattle(World& world, const Value& point, const std::string& playerId, const Value& prof) {
  const BattleBuilder builder(world);
  BattleSetup setup =
      builder.battle(point["StageBattleConfig"].text(), point["BattleMatrix"].text(), point["VictoryConditions"]);
  setup.isPve = true;

  PlayerSetup own;
  own.id = playerId;
  own.prof = prof;
  for (const ComboRecipe& recipe : comboRecipes()) own.comboSeqs.push_back(recipe.costs);
  WaveData& wave = own.waves.emplace_back();
  const Value& formation = point["Formation"];
  for (std::size_t i = 0; i < formation.size(); ++i) {
    std::optional<UnitData> hero = builder.enemy("StageEnemy", formation.at(i)["id"].text());
    if (!hero) continue;
    hero->id = "a" + std::to_string(wave.formation.size() + 1);
    wave.formation.push_back({{static_cast<int>(i) + 1}, *std::move(hero)});
  }
  own.ai = builder.computer(AIKind::ComboHuman, point["PlayerAiRules"], own);
  own.ai.enabled = false;

  RobotData robot;
  robot.armies = point["StageArmy"];
  robot.prof = Value::map({{"name", "#" + point["EnemyName"].text()}, {"head", point["PointHead"]}});
  PlayerSetup rival = builder.robot(robot, "b");
  rival.ai = builder.computer(AIKind::Generic, point["AiRules"], rival);
  builder.seat(setup, std::move(own), std::move(rival));
  return setup;
}

BattleSimulator::Wrap lessonOf(const Value& point) {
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
