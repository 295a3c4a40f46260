#pragma once

#include "base/Color.h"
#include "model/UserCard.h"

// What is printed on a card. A base card and anybody's owned card turn into one by themselves; change the copy for a
// card that exists only on screen. Left as it is, it is the blank card with a question mark.
struct CardFace {
    CardFace() = default;
    CardFace(const BaseCard& card);
    CardFace(const UserCard& card);

    // For a card that has yet to be found.
    static CardFace unknown(std::string name, int rarity);
    // An empty place on the board of a live battle.
    static CardFace slot();
    // Without its picture, unless it is a hero or the player has seen such a card. Big cards look so by themselves.
    CardFace asSeenByPlayer() const;

    int baseId = 0;
    std::string name{};
    // Below "Cards/" and without an ending.
    std::string image{};
    std::optional<std::int64_t> power{};
    std::optional<int> cooldown{};
    int rarity = 0;
    int veteran_level = 0;
    bool isHero = false;
    bool isSlot = false;

    // The file of its picture; for a hero, of the still one.
    std::string picture(bool isNewArt) const;
    // One for each level, as far as they could be told apart.
    int starCount() const;
    const char* starPicture() const;

    // Which of the eighteen frames it has: sixteen by power, then the veterans' and the heroes'.
    int tier() const;
    // Of what is written on that frame.
    Color getFontColor() const;

    bool operator==(const CardFace&) const = default;
};
