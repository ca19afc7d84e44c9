/*
 * Keeps a hero's HP in step with the character's status, and tells that status to its game.
 */
#include "server/field/Hero.h"

#include <algorithm>

#include "network/tcp/CharactersFamilies.h"
#include "server/battle/Rules.h"
#include "server/belongings/Status.h"

namespace Server {

Hero::Hero(Server::Servers& servers, Server::Account& account, Server::Character& character)
    : Unit(servers, character.Id), Account(account), Character(character) {
    MaxMp = Parameters().PlayerMaxMp();
    Hp = MaxHp = StatusOf(character).CappedUnitStatus.Hp;
}

void Hero::FitHp(bool fills) {
    // Taken before MaxHp changes: what is missing stays missing. With 80 of 100 and a new 150 it
    // has 130; with a new 15 it keeps 1. The dead stay at their HP.
    const int64_t missing = fills ? 0 : MaxHp - Hp;
    MaxHp = StatusOf(Character).CappedUnitStatus.Hp;
    if (Has(EnchantEffect::MaxHp)) MaxHp += GainOfFull(MaxHp);
    if (IsAlive()) Hp = std::max<int64_t>(1, MaxHp - missing);
}

void Hero::TellStatus() {
    const CharacterStatus status = StatusOf(Character);
    Tell(Game.Character->OnStatusUpdateNotification, Id, status.OverallPower, status.CollectionBonus,
         status.CappedUnitStatus);
}

}
