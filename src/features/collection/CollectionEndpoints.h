/*
 * Holds the server path under which getCardCollection() asks for the collection.
 */
#pragma once

inline constexpr char API_CardCollection[] = "cards/collection";
