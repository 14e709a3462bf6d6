#include "net/transfers.h"

#include <curl/curl.h>
#include <sys/socket.h>

#include <cerrno>
#include <cstring>

#include "net/url.h"

namespace {
constexpr long Never = 24 * 3600 * 1000;  // for what the library would else end by itself
constexpr long PingPatience = 5000;       // milliseconds
constexpr int MostArrived = 256 * 1024;   // bytes that the system may keep for us: a killed game has them sent again

std::unique_ptr<Transfers> s_transfers;  // once somebody has asked

bool IsThisMachine(std::string_view address) { return address.starts_with("127.") || address == "::1"; }
}  // namespace

struct Transfers::Running {
  Transfers& Owner;
  std::shared_ptr<Transfer> Data;  // none: a ping
  std::function<void(double)> PingAnswer;
  CURL* Handle = curl_easy_init();
  curl_slist* Headers = nullptr;
  std::map<std::string, std::string> ReplyHeaders{};  // of the answer that is being read
  char Error[CURL_ERROR_SIZE] = "";
  std::string StatusLine;
  bool WasSecure = false;

  ~Running() {
    curl_easy_cleanup(Handle);
    curl_slist_free_all(Headers);
  }

  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(Handle, option, value);
  }

  void SetUp(const std::string& authority) {
    Set(CURLOPT_ERRORBUFFER, Error);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // who is stopped waits for no name server
    if (!authority.empty()) Set(CURLOPT_CAINFO, authority.c_str());
    if (!Data) return;
    Set(CURLOPT_URL, Data->Url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    if (!Data->PinnedKey.empty()) {
      Set(CURLOPT_PINNEDPUBLICKEY, Data->PinnedKey.c_str());
      Set(CURLOPT_SSL_VERIFYPEER, 0L);  // the key says more than any name, and holds for hosts that nobody vouches for
      Set(CURLOPT_SSL_VERIFYHOST, 0L);
    }
    const bool isPlain = Data->Url.starts_with("http:");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, isPlain ? "http,https" : "https");
    if (isPlain) Set(CURLOPT_PROXY, "");  // one on this machine would carry it outside
    Set(CURLOPT_BUFFERSIZE, 128L * 1024);
    Set(CURLOPT_SOCKOPTFUNCTION, &Running::OnSocket);
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_CONNECTTIMEOUT_MS, Never);
    Set(CURLOPT_PREREQFUNCTION, &Running::MayAsk);
    Set(CURLOPT_PREREQDATA, this);
    Set(CURLOPT_MAX_RECV_SPEED_LARGE, curl_off_t(Data->MostBytesPerSecond));
    SetMethod();
    for (const auto& [name, value] : Data->Headers) AddHeader(value.empty() ? name + ";" : name + ": " + value);
    if (!Data->Headers.contains("Content-Type")) AddHeader("Content-Type:");  // or the library invents one
    AddHeader("Expect:");
    Set(CURLOPT_HTTPHEADER, Headers);
    Set(CURLOPT_HEADERFUNCTION, &Running::OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &Running::OnData);
    Set(CURLOPT_WRITEDATA, this);
  }

  void SetMethod() {
    const bool hasBody = !Data->Body.empty() || Data->Method == "POST" || Data->Method == "PUT";
    if (hasBody) {
      Set(CURLOPT_POST, 1L);
      Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(Data->Body.size()));
      Set(CURLOPT_POSTFIELDS, Data->Body.data());
    }
    if (Data->Method == "HEAD")
      Set(CURLOPT_NOBODY, 1L);
    else if (Data->Method != (hasBody ? "POST" : "GET"))
      Set(CURLOPT_CUSTOMREQUEST, Data->Method.c_str());
  }

  void AddHeader(const std::string& line) { Headers = curl_slist_append(Headers, line.c_str()); }

  void PublishAnswer() {  // with the lock
    if (Data->HasAnswer) return;
    long status = 0;
    curl_off_t length = -1;
    curl_easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(Handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    const bool isLastWord = status < 300 || status >= 400;  // else the redirects led nowhere
    Data->HasAnswer = status > 0;
    Data->Status = status;
    Data->Length = isLastWord ? length : -1;
    Data->ReplyHeaders = ReplyHeaders;
    Data->StatusLine = StatusLine;
  }

  // Plain http leaves this machine neither directly nor by a redirect, and never follows https.
  static int MayAsk(void* self, char* address, char*, int, int) {
    auto& running = *static_cast<Running*>(self);
    char* url = nullptr;
    curl_easy_getinfo(running.Handle, CURLINFO_EFFECTIVE_URL, &url);
    const bool isSecure = url && curl_strnequal(url, "https:", 6);
    running.WasSecure |= isSecure;
    return isSecure || (!running.WasSecure && IsThisMachine(address)) ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
  }

  static int OnSocket(void*, curl_socket_t socket, curlsocktype) {
    setsockopt(socket, SOL_SOCKET, SO_RCVBUF, &MostArrived, sizeof MostArrived);
    return CURL_SOCKOPT_OK;
  }

  static size_t OnHeader(char* text, size_t, size_t size, void* self) {
    auto& running = *static_cast<Running*>(self);
    const std::string_view line(text, size);
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) {
      running.ReplyHeaders.clear();
      running.StatusLine = line.substr(0, line.find_last_not_of(" \r\n") + 1);
    } else if (colon != line.npos) {
      const std::string_view value = line.substr(colon + 1);
      const size_t first = value.find_first_not_of(" \t"), last = value.find_last_not_of(" \t\r\n");
      std::string& kept = running.ReplyHeaders[std::string(line.substr(0, colon))];
      if (!kept.empty()) kept += ", ";
      if (first != value.npos && last != value.npos && last >= first) kept += value.substr(first, last - first + 1);
    } else if (line == "\r\n") {
      long status = 0;
      curl_easy_getinfo(running.Handle, CURLINFO_RESPONSE_CODE, &status);
      if (status >= 200 && (status < 300 || status >= 400)) {  // else another answer follows
        const std::lock_guard lock(running.Owner.Lock);
        running.PublishAnswer();
        running.Owner.Arrived.notify_all();
      }
    }
    return size;
  }

  static size_t OnData(char* data, size_t, size_t size, void* self) {
    auto& running = *static_cast<Running*>(self);
    const std::lock_guard lock(running.Owner.Lock);
    running.PublishAnswer();
    Bytes& waiting = running.Data->Waiting;
    if (!waiting.empty() && waiting.size() + size > MostWaiting) {
      running.Data->IsHeld = true;
      return CURL_WRITEFUNC_PAUSE;
    }
    waiting.insert(waiting.end(), data, data + size);
    running.Owner.Arrived.notify_all();
    return size;
  }
};

Transfers& Transfers::Get() {
  if (!s_transfers) s_transfers.reset(new Transfers());
  return *s_transfers;
}

void Transfers::End() {
  s_transfers.reset();
  PingsUnderWay = 0;
}

Transfers::Transfers() {
  curl_global_init(CURL_GLOBAL_DEFAULT);
  _multi = curl_multi_init();
  _thread = std::jthread([this](std::stop_token stop) { Work(std::move(stop)); });
}

Transfers::~Transfers() {
  _thread.request_stop();
  curl_multi_wakeup(_multi);
  _thread.join();
  for (const auto& [handle, running] : _running) curl_multi_remove_handle(_multi, handle);
  _running.clear();
  curl_multi_cleanup(_multi);
}

void Transfers::Do(std::function<void()> command) {
  {
    const std::lock_guard lock(Lock);
    _commands.push_back(std::move(command));
  }
  curl_multi_wakeup(_multi);
}

void Transfers::Begin(std::shared_ptr<Transfer> transfer) {
  Do([this, transfer = std::move(transfer)] {
    auto running = std::make_unique<Running>(*this, transfer);
    running->SetUp(_authority);
    void* handle = running->Handle;
    _running[handle] = std::move(running);
    curl_multi_add_handle(_multi, handle);
  });
}

void Transfers::Resume(std::shared_ptr<Transfer> transfer) {
  Do([this, transfer = std::move(transfer)] {
    for (const auto& [handle, running] : _running)
      if (running->Data == transfer) return void(curl_easy_pause(handle, CURLPAUSE_CONT));
  });
}

void Transfers::Stop(const std::shared_ptr<Transfer>& transfer) {
  Do([this, transfer] {
    for (auto running = _running.begin(); running != _running.end(); ++running) {
      if (running->second->Data != transfer) continue;
      curl_multi_remove_handle(_multi, running->first);
      _running.erase(running);
      return;
    }
  });
}

void Transfers::Ping(std::string host, std::function<void(double)> answer) {
  ++PingsUnderWay;
  Do([this, host = std::move(host), answer = std::move(answer)] {
    auto running = std::make_unique<Running>(*this, nullptr, answer);
    running->SetUp({});
    running->Set(CURLOPT_URL, ("http://" + host + ":443").c_str());
    running->Set(CURLOPT_CONNECT_ONLY, 1L);
    running->Set(CURLOPT_TIMEOUT_MS, PingPatience);
    running->Set(CURLOPT_FRESH_CONNECT, 1L);
    void* handle = running->Handle;
    _running[handle] = std::move(running);
    curl_multi_add_handle(_multi, handle);
  });
}

void Transfers::Trust(std::string authority) {
  Do([this, authority = std::move(authority)] { _authority = authority; });
}

void Transfers::Work(std::stop_token stop) {
  while (!stop.stop_requested()) {
    std::vector<std::function<void()>> commands;
    {
      const std::lock_guard lock(Lock);
      commands.swap(_commands);
    }
    for (const auto& command : commands) command();
    int count = 0;
    curl_multi_perform(_multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(_multi, &count))
      if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
    curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
  }
}

void Transfers::Finish(void* handle, int result) {
  curl_multi_remove_handle(_multi, handle);
  const std::unique_ptr<Running> running = std::move(_running.extract(handle).mapped());
  if (!running->Data) {
    long error = 0;
    curl_off_t total = 0, lookup = 0;
    curl_easy_getinfo(handle, CURLINFO_OS_ERRNO, &error);
    curl_easy_getinfo(handle, CURLINFO_TOTAL_TIME_T, &total);
    curl_easy_getinfo(handle, CURLINFO_NAMELOOKUP_TIME_T, &lookup);
    const bool hasAnswered = result == CURLE_OK || (result == CURLE_COULDNT_CONNECT && error == ECONNREFUSED);
    running->PingAnswer(hasAnswered ? double(total - lookup) / 1000 : -1);
    const std::lock_guard lock(Lock);
    --PingsUnderWay;
    Arrived.notify_all();
    return;
  }
  const std::lock_guard lock(Lock);
  running->PublishAnswer();
  if (result != CURLE_OK)
    running->Data->Error = *running->Error ? running->Error : curl_easy_strerror(CURLcode(result));
  running->Data->HasEnded = true;
  Arrived.notify_all();
}
