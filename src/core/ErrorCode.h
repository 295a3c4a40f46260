#pragma once

// The game server's error codes that the code has to name. Their texts are in the error tables.
namespace ErrorCode {

inline constexpr int Unexpected = 100;
inline constexpr int AccountBlocked = 101;
inline constexpr int Inconsistency = 106;
inline constexpr int LotAtTopPrice = 108;
inline constexpr int LotClosed = 111;
inline constexpr int AccessDenied = 116;
inline constexpr int Maintenance = 117;
inline constexpr int PlayingElsewhere = 124;
inline constexpr int UnknownRestoreKey = 154;
inline constexpr int RestoreFailed = 155;
inline constexpr int NameOrRestoreKeyRequired = 156;
inline constexpr int UnknownEmail = 159;
inline constexpr int CardAlreadyCool = 178;
inline constexpr int ChanceBoxNotReady = 261;
inline constexpr int AlreadyDelivered = 265;

} // namespace ErrorCode
