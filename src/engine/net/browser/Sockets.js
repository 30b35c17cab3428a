addToLibrary({
  $sockets: 'new Map()',

  OpenSocket__deps: ['$sockets', '$stringToNewUTF8'],
  OpenSocket(number, address) {
    const socket = new WebSocket(UTF8ToString(address));
    const withText = (text, tell) => {
      const pointer = stringToNewUTF8(text);
      tell(number, pointer);
      _free(pointer);
    };
    socket.onopen = () => sockets.has(number) && _TellSocketOpened(number);
    socket.onmessage = event => sockets.has(number) && withText(event.data, _TellSocketText);
    socket.onclose = event => sockets.delete(number) && withText(event.reason || 'The connection was closed.', _TellSocketClosed);
    sockets.set(number, socket);
  },
  SendText__deps: ['$sockets'],
  SendText: (number, text) => sockets.get(number)?.send(UTF8ToString(text)),
  CloseSocket__deps: ['$sockets'],
  CloseSocket: number => sockets.get(number)?.close(1000),
});
