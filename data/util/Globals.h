/*
 * Constants shared as inline variables, so that all files that include them use the same objects;
 * the two ratios are rounded to three decimals.
 */
#pragma once

// Numbers that many screens share.
namespace Data::Globals {

inline constexpr float GoldenRatio = 1.618f;
inline constexpr float SilverRatio = 2.414f;
inline constexpr float LongPushTime = 0.4f;      // seconds
inline constexpr float DragStartTime = 0.1618f;  // seconds
inline constexpr float EmergencyHpRatio = 0.35f;
inline constexpr const char* PlayerNavMeshAgentName = "Player";
inline constexpr const char* MainSceneName = "Main";

}
