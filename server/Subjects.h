#pragma once

// Each stands in the file of its name, and sets the handlers of its subject.
namespace Server {

class Servers;

void AnswerLogin(Servers& servers);

// account/
void AnswerStore(Servers& servers);

// belongings/
void AnswerBags(Servers& servers);
void AnswerCooking(Servers& servers);
void AnswerDecks(Servers& servers);
void AnswerLooks(Servers& servers);

// field/
void AnswerEmotes(Servers& servers);
void AnswerHarvest(Servers& servers);
void AnswerMovement(Servers& servers);
void AnswerTeleport(Servers& servers);

// battle/
void AnswerHand(Servers& servers);
void AnswerSkirmishes(Servers& servers);

// quests/
void AnswerBoard(Servers& servers);
void AnswerFriendWarp(Servers& servers);
void AnswerMissions(Servers& servers);
void AnswerQuests(Servers& servers);

// shop/
void AnswerGacha(Servers& servers);
void AnswerGifts(Servers& servers);
void AnswerNews(Servers& servers);
void AnswerShop(Servers& servers);

// people/
void AnswerChat(Servers& servers);
void AnswerCircles(Servers& servers);
void AnswerProfiles(Servers& servers);

}
