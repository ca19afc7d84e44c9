#pragma once

#include <cstdio>
#include <curl/curl.h>
#include <string>

// What a program does that knows nothing but libcurl.
inline void DownloadPlain(const std::string& url, const std::string& to) {
    FILE* file = std::fopen(to.c_str(), "wb");
    CURL* call = curl_easy_init();
    curl_easy_setopt(call, CURLOPT_URL, url.c_str());
    curl_easy_setopt(call, CURLOPT_WRITEDATA, file);
    curl_easy_perform(call);
    curl_easy_cleanup(call);
    std::fclose(file);
}
