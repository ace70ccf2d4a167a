// What nearly every screen uses; compiled once.
#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "protocol/Ask.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reward/model/Reward.h"
