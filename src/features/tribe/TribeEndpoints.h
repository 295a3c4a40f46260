/*
 * Names the server paths of the tribe calls, one constant for each kind of request.
 */
#pragma once

inline constexpr char API_CreateTribe[] = "tribe/create";
inline constexpr char API_RecommendedTribes[] = "tribe/recommended";
inline constexpr char API_FindTribe[] = "tribe/find";
inline constexpr char API_TribeMembers[] = "tribe/members";
inline constexpr char API_EditTribe[] = "tribe/edit";
inline constexpr char API_Donate[] = "tribe/donate";
inline constexpr char API_LeaveTribe[] = "tribe/leave";
inline constexpr char API_JoinRequest[] = "tribe/joinrequest";
inline constexpr char API_SendInviteRequest[] = "tribe/invite";
inline constexpr char API_PromoteUser[] = "tribe/promote";
inline constexpr char API_DemoteUser[] = "tribe/demote";
inline constexpr char API_KickUser[] = "tribe/kick";
inline constexpr char API_PokeUser[] = "tribe/poke";
/* Accepting and rejecting share one path, here and for invitations below, so the path does not
   tell the two answers apart. Whoever sends one has to put the decision into the request itself.
   Changing one path of such a pair without the other would split them. */
inline constexpr char API_AcceptJoinRequest[] = "tribe/decidejoin";
inline constexpr char API_RejectJoinRequest[] = "tribe/decidejoin";
inline constexpr char API_AcceptInviteRequest[] = "tribe/decideinvite";
inline constexpr char API_RejectInviteRequest[] = "tribe/decideinvite";
inline constexpr char API_TribeInvisible[] = "tribe/invisible";
inline constexpr char API_BroadcastChiefMassage[] = "tribe/broadcast";
inline constexpr char API_TribeCoach[] = "tribe/coach";
