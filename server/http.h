#pragma once

#include "network/transport/http_listener.h"

namespace velkor::server {

using network::HttpHeaders;
using network::HttpListener;
using HttpRequest = HttpListener::Request;
using HttpReply = HttpListener::Reply;
using Delivery = HttpListener::Delivery;

}  // namespace velkor::server
