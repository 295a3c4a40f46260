/*
 * Names the server paths for reporting a chat line and fetching messages.
 */
#pragma once

inline constexpr char API_TribeReportChat[] = "tribe/reportchat";
inline constexpr char API_FetchSystemMessages[] = "message/systemmessages";
inline constexpr char API_FetchTribeBroadcastMessages[] = "message/tribebroadcast";
