#pragma once

// Files in the documents folder.
inline constexpr char Path_SettingsFile[] = "settings.txt";
inline constexpr char Path_PaymentsFile[] = "payments.txt";
// Held by the window that may be making this device's player.
inline constexpr char Path_NewPlayerClaim[] = "newPlayer.lock";
inline constexpr char Path_LanguageSettingsFile[] = "langSetting.txt";
inline constexpr char Path_ConstantsFile[] = "constants.txt";
inline constexpr char Path_Cookies[] = "cookies.txt";
inline constexpr char Path_CardsFile[] = "cards.txt";
inline constexpr char Path_FruitsFile[] = "fruits.txt";
inline constexpr char Path_AchievementsFile[] = "achevements.txt";
inline constexpr char Path_AttacksInTodayFile[] = "attacks_in_today.txt";
inline constexpr char Path_ImageCache[] = "imageCache";

// Names in the art folder. The image cache holds its copies under the same names.
inline constexpr char Path_HeroesOnResource[] = "Heroes/";
inline constexpr char Path_MissingImage[] = "General/missing.png";
inline constexpr char Path_MentorImage[] = "Tutorial/Dandelion.png";

// Nothing in the game reads these.
inline constexpr char Resource_CardDirectory[] = "Cards/";
inline constexpr auto& Resource_DeffenceBuildingImage = Path_MissingImage;
inline constexpr auto& Resource_AttackBuildingImage = Path_MissingImage;
inline constexpr auto& Resource_EvolutionBuildingImage = Path_MissingImage;
inline constexpr auto& Resource_CooldownBuildingImage = Path_MissingImage;
