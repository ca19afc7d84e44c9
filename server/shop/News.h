#pragma once

namespace Server {

class Servers;

// Tells everybody in play that the articles have changed.
void PublishNews(Servers& servers);

}
