/*
 * Gives numbers to the reasons for which a handler turns a call down; it returns one as
 * `Refusal{ErrorCode::HeroNotFound}`, for example. The namespace is shared with other headers:
 * `Inconsistency`, which the handlers return too, isn't declared here. The compiler doesn't notice
 * when two names get the same number, so compare a new one with those already taken. A number that
 * changes has to change together with its text.
 */
#pragma once

#include "core/ErrorCode.h"

// The refusals that only the server names. Their texts are in assets/texts/errors-*.json.
namespace ErrorCode {

inline constexpr int CardNotFound = 102;
inline constexpr int NoCardChosen = 103;
inline constexpr int CardOnSale = 104;
inline constexpr int NotEnoughCards = 105;
inline constexpr int LotNotFound = 107;
inline constexpr int OwnLot = 109;
inline constexpr int AlreadyTopBidder = 110;
inline constexpr int NoSearchChosen = 112;
inline constexpr int CardKindNotFound = 113;
inline constexpr int NoCardKindChosen = 114;
inline constexpr int NotOwnLot = 115;
inline constexpr int NoOpponentChosen = 119;
inline constexpr int BattleNotPossible = 120;
inline constexpr int AttackOnOneself = 121;
inline constexpr int OpponentShielded = 122;
inline constexpr int CaptchaNeeded = 123;
inline constexpr int OpponentNotFound = 125;
inline constexpr int OpponentOutOfRange = 126;
inline constexpr int OpponentHasNoDefence = 127;
inline constexpr int CaptchaInvalid = 128;
inline constexpr int CardInBuilding = 129;
inline constexpr int CardAtPowerLimit = 131;
inline constexpr int TooManyToEvolve = 132;
inline constexpr int NotTwins = 133;

inline constexpr int NotEnoughGold = 600;
// Buying a hero item ends in this when the account can't pay its cost. The item is only added
// after the payment.
inline constexpr int NotEnoughNectar = 601;
inline constexpr int NotEnoughPotion = 602;
// With the level.
inline constexpr int LevelTooLow = 603;
inline constexpr int BadAmount = 604;
inline constexpr int TooOften = 605;
inline constexpr int AlreadyCollected = 606;

inline constexpr int PlayerNotFound = 610;
inline constexpr int BadName = 611;
inline constexpr int BadEmail = 612;
inline constexpr int BadMobileNumber = 613;
inline constexpr int WrongCode = 614;
inline constexpr int CodeAlreadyUsed = 615;
inline constexpr int OwnInvitation = 616;
inline constexpr int AvatarNotOwned = 617;
inline constexpr int EmailTaken = 618;

inline constexpr int CardResting = 620;
inline constexpr int CardAtTopLevel = 621;
inline constexpr int TooFewCardsLeft = 622;
inline constexpr int NoRoomForCards = 623;
// Setting the heroes' items gives this for an unknown hero in the list, and also for an active
// hero who isn't the player's. An active id of 0 passes.
inline constexpr int HeroNotFound = 624;
inline constexpr int HeroLacksPotion = 625;
inline constexpr int NoRoomForPotion = 626;
inline constexpr int ItemAlreadyOwned = 627;
// Covers two cases of hero items: one that is bought needs a higher rarity than the player's
// heroes have, or the items that are worn break a rule of `areItemsInOrder()`.
inline constexpr int ItemNotUsable = 628;
inline constexpr int LastHero = 629;

inline constexpr int BuildingAtTopLevel = 630;
inline constexpr int NoSuchBuilding = 631;
inline constexpr int BankFull = 632;
inline constexpr int NotEnoughInBank = 633;

inline constexpr int TribeNotFound = 640;
inline constexpr int NotInTribe = 641;
inline constexpr int AlreadyInTribe = 642;
inline constexpr int TribeNameTaken = 643;
inline constexpr int TribeFull = 644;
inline constexpr int TribeClosed = 645;
inline constexpr int PositionTooLow = 646;
inline constexpr int TribeLacksGold = 647;
inline constexpr int AlreadyMember = 648;
inline constexpr int NotTribeMate = 649;
inline constexpr int RequestAlreadySent = 650;
inline constexpr int RequestClosed = 651;
// With the least gold.
inline constexpr int GiftTooSmall = 652;
// With the longest.
inline constexpr int DescriptionTooLong = 653;

inline constexpr int BattleOver = 660;
inline constexpr int TooLateInBattle = 661;
inline constexpr int OncePerBattle = 662;
inline constexpr int BattleFull = 663;

// For a hero item this means that the id asked for isn't in the item table at all. One that the
// player has already is `ItemAlreadyOwned`.
inline constexpr int NotForSale = 670;
inline constexpr int BadReceipt = 671;
inline constexpr int OfferEnded = 672;
inline constexpr int BoostRunning = 673;
inline constexpr int NoBidYet = 674;

inline constexpr int BadBirthYear = 710;
// With the level.
inline constexpr int TooLateForInvitation = 711;

inline constexpr int HeroLevelOwned = 720;

// Of the Sibche store's accounts.
inline constexpr int WrongLogin = 740;
inline constexpr int AlreadyRegistered = 741;

inline constexpr int AllHeroesOwned = 760;
inline constexpr int StepIsNotFree = 770;

} // namespace ErrorCode
