#pragma once

/// Everything that other features may ask of the player's development.
///
/// The models answer questions about what is there and what is possible, on client and server alike: Player, Bag,
/// HeroList, TeamBook; HeroGrowth, EquipGrowth, Reborn, Purchases, Recruit, TeamRules for steps and their prices;
/// CombatSystem for how strong teams are; ConsumeSystem for what makes prices and yields better; SystemKeeper for what
/// is unlocked. Get them from the world:
///
///   world().get<HeroList>().getHeroById("H002");      models that hold data
///   SystemKeeper(world()).isUnlock("Arena_System");   rules that only look
///
/// A feature with data of its own below "player" takes it from PlayerSync, in the constructor of its model. What it
/// gives to the heroes' attributes, or to prices and yields, goes through a SkillEffect.
///
/// The systems below send requests and tell of their success by the events of Events.h. What belongs to a player's
/// growth in another feature is asked through DevelopService, too.
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/controller/BagSystem.h"
#include "qel/gameplay/develop/controller/DevelopSystem.h"
#include "qel/gameplay/develop/controller/EquipSystem.h"
#include "qel/gameplay/develop/controller/HeritageSystem.h"
#include "qel/gameplay/develop/controller/HeroPotentialSystem.h"
#include "qel/gameplay/develop/controller/HeroSoulSystem.h"
#include "qel/gameplay/develop/controller/HeroSystem.h"
#include "qel/gameplay/develop/controller/RebornSystem.h"
#include "qel/gameplay/develop/controller/RecruitSystem.h"
#include "qel/gameplay/develop/controller/SectSystem.h"
#include "qel/gameplay/develop/controller/SkillSystem.h"
#include "qel/gameplay/develop/service/DevelopService.h"
