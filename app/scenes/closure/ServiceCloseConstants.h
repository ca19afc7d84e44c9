#pragma once

#include <array>
#include <string>

#include "network/http/DestinationPointInformation.h"

// What a closed service says. It stands in the game itself, since no server may be left to bring it.
namespace App::ServiceCloseConstants {

inline constexpr const char* ClosingDay = ::Network::ServiceClosingDay;
inline constexpr const char* RefundStart = ::Network::ServiceRefundStart;
inline constexpr const char* RefundPeriod = "2100-03-31 23:59:59";  // its end
inline constexpr const char* ServiceCloseAnnaunceURL = "https://dravik.example/closure";
inline constexpr const char* ContactMailAdress = "support@dravik.example";
inline constexpr const char* MailSubject = "『ドラヴィク物語』払い戻し申請";

// With the search code, the paid points and the device token.
inline constexpr std::array<const char*, 16> MailBody = {
    "【払い戻し銀行口座】",
    "払い戻しの受け取りに利用される銀行口座について各項目の情報を入力してください。",
    "・銀行名　",
    "・支店名　",
    "・口座種別　",
    "・口座番号　",
    "・口座名義（カタカナ） ",
    "",
    "【アカウント情報】",
    "自動入力されています。編集しないでください。",
    "・冒険者ID",
    "　{0}",
    "・有料zuvの保有数",
    "　{1}　個",
    "・Link device token",
    "　{2}"};

std::string ServiceCloseBody();
std::string RefundRequestBody();
std::string RefundRequestBody2();
std::string RestoreBody();

}
