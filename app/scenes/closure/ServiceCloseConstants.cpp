/*
 * Puts together the texts of the closure windows from shared parts, with the dates taken from the
 * header's constants, so that a changed date shows up in each text that names it.
 */
#include "app/scenes/closure/ServiceCloseConstants.h"

#include "platform/core/Date.h"

namespace App::ServiceCloseConstants {

using namespace Platform;

namespace {

constexpr const char* Thanks = "皆様には厚く御礼申し上げますと共に、";
constexpr const char* Plea = "ご理解を賜りますようお願い申し上げます。";

// The moment has to be in the form that is parsed here, as the result is used unchecked.
// "2100-03-31 23:59:59" becomes "2100年3月31日 23:59": the seconds are dropped.
std::string Written(const char* moment, const char* pattern = "yyyy年M月d日 HH:mm") {
    return FormatDate(pattern, *ParseDate("yyyy-MM-dd HH:mm:ss", moment));
}

std::string Opening() {
    return "サービス開始より、多くの皆様にご利用いただいた\n「ドラヴィク物語」ですが、" +
           Written(ClosingDay, "yyyy年M月d日") + "をもちまして\nサービスを終了させて頂きました。\n\n";
}

std::string Refund() {
    return "\n\n資金決済に関する法律(第20条第1項)"
           "に基づき、当該サービスにおける有料zuvの払い戻しを実施いたします。\n\n"
           "<color=red>払い戻し期間：" +
           Written(RefundStart) + "\n～" + Written(RefundPeriod) + "</color>";
}

}

std::string ServiceCloseBody() {
    return Opening() +
           "長らく「ドラヴィク物語」をご愛顧いただきましたユーザーの皆様には、チーム一同、心より御礼申し上げ"
           "ます。\n"
           "誠にありがとうございました。";
}

std::string RefundRequestBody() { return Opening() + Thanks + "\n" + Plea + Refund() + "\n\n申請方法"; }

std::string RefundRequestBody2() {
    // Only the part from the "@" on is shown, as the domain to accept mail from. An address
    // without one would make substr throw.
    const std::string address = ContactMailAdress;
    return "①下記「払い戻しのお問合せ」ボタンからメールアプリを起動する。\n"
           "②払い戻し金の受け取りに必要な銀行口座情報を指定の欄に入力する。\n"
           "<color=red>　・銀行名　・支店名　・口座種別　・口座番号　・口座名義（カナ）</color>\n"
           "③その他の、自動で記載されるアカウント情報やzuvの保有数に\n"
           "　間違いがないか確認する。\n"
           "④記載内容を確認し、問題なければメールを送信する。\n\n"
           "※迷惑メールフィルタなどをご確認のうえ、必要に応じて\n　" +
           address.substr(address.find('@')) + " の受信許可設定をお願いします";
}

std::string RestoreBody() { return Opening() + Thanks + Plea + Refund(); }

}
