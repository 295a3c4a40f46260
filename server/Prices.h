#pragma once

// Prices that no constant holds: the player load tells them to the client.
namespace standin::Prices {

// Gold for one potion.
inline constexpr int potion = 200;
// What one nectar is worth in gold.
inline constexpr int nectar = 500;

} // namespace standin::Prices
