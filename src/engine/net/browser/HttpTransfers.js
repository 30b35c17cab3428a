// Requests by the browser. It looks after proxies, certificates, redirections and the number of connections itself.
addToLibrary({
  $requests: 'new Map()',

  StartRequest__deps: ['$requests', '$stringToNewUTF8'],
  StartRequest(number, method, address, headers, body, size) {
    const abort = new AbortController();
    requests.set(number, abort);
    const end = (state, status = 0, message = '', fields = '', bytes = new Uint8Array()) => {
      if (!requests.delete(number)) return;
      const texts = [message, fields].map(text => stringToNewUTF8(text));
      const content = _malloc(Math.max(1, bytes.length));
      HEAPU8.set(bytes, content);
      _TellAnswer(number, state, status, texts[0], texts[1], content, bytes.length);
      for (const pointer of [...texts, content]) _free(pointer);
    };
    (async () => {
      const verb = UTF8ToString(method);
      const answer = await fetch(UTF8ToString(address), {
        method: verb,
        headers: ('Accept: image/webp, */*\n' + UTF8ToString(headers)).split('\n').filter(Boolean).map(line => line.split(/: ?(.*)/s).slice(0, 2)),
        body: verb === 'GET' ? undefined : HEAPU8.slice(body, body + size),
        signal: abort.signal,
        // The player waits for these, and looks at the rest meanwhile.
        priority: 'high',
      });
      const length = Number(answer.headers.get('content-length')) || 0;
      const parts = [];
      let received = 0;
      for (const reader = answer.body.getReader(); ;) {
        const { done, value } = await reader.read();
        if (done) break;
        parts.push(value);
        received += value.length;
        if (requests.has(number)) _TellProgress(number, received, length);
      }
      const bytes = new Uint8Array(received);
      let place = 0;
      for (const part of parts) { bytes.set(part, place); place += part.length; }
      const fields = [...answer.headers].map(([name, value]) => `${name}: ${value}`).join('\n');
      end(0, answer.status, answer.statusText, fields, bytes);
    })().catch(error => end(1, 0, error.message));
  },

  EndRequest__deps: ['$requests'],
  EndRequest(number) {
    const abort = requests.get(number);
    requests.delete(number);
    abort?.abort();
  },
});
