#pragma once

// The two editions of the game between which an account can be handed over.
namespace App::ServiceTransferConstants {

inline constexpr const char* NewAppScheme = "pemra-quelor";
inline constexpr const char* NewAppPackageName = "com.quelor.pemra";
inline constexpr const char* NewAppStoreUrl = "https://store.example/details?id=com.quelor.pemra";
inline constexpr const char* OldAppScheme = "pemra";
inline constexpr const char* OldAppPackageName = "jp.Corvantis.pemra";
inline constexpr const char* RestoreTokenKey = "restore";
inline constexpr const char* LaunchAsNewAccountTokenKey = "launch-as-new-account";

}
