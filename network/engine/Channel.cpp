#include "network/engine/Channel.h"

#include "network/engine/Checkpoints.h"

namespace ixengine::network::channel {

Channel DefaultChannelFactory::CreateTransporter() const {
    Channel stages;
    stages.AddCheckPoint(std::make_unique<checkpoint::Compressor>());
    return stages;
}

}
