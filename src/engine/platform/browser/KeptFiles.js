// What must not be lost lies in the browser's storage for small texts: it is there at once, even if the page closes
// right after. Browsers that allow none play all the same.
addToLibrary({
  ReadKeptText__deps: ['$stringToNewUTF8'],
  ReadKeptText(path) {
    try {
      const text = localStorage.getItem(UTF8ToString(path));
      return text === null ? 0 : stringToNewUTF8(text);
    } catch {
      return 0;
    }
  },
  WriteKeptText(path, text) {
    try {
      localStorage.setItem(UTF8ToString(path), UTF8ToString(text));
    } catch (error) {
      err('Nothing can be kept here: ' + error.message);
    }
  },
});
