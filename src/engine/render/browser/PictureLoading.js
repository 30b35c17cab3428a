// Pictures by the browser's decoder. The page's script pictures.js waits for it elsewhere.
addToLibrary({
  $pictures: 'new Map()',
  $pictureReader__deps: ['$pictures'],
  $pictureReader: 'new Worker("pictures.js")',
  $pictureReader__postset: 'pictureReader.onmessage = ({ data }) => pictures.has(data.number) && pictures.set(data.number, data.picture);',

  // Whoever has no connection for a while gets the picture after that. A server in trouble is asked a few times more.
  $fetchPicture__deps: ['$pictures'],
  $fetchPicture: async (number, address) => {
    for (let troubles = 0; ;) {
      try {
        const answer = await fetch(address + Module.version, { headers: { Accept: 'image/webp, */*' }, priority: 'low' });
        if (answer.ok) return await answer.blob();
        const mayPass = answer.status >= 500 && ++troubles <= 10 && pictures.has(number);
        if (!mayPass) throw new Error(`${answer.status} ${answer.statusText}`);
      } catch (error) {
        if (!(error instanceof TypeError) || !pictures.has(number)) throw error;
      }
      await new Promise(resolve => setTimeout(resolve, 2000));
    }
  },

  // Few at a time, so that the server's answers needn't wait for them, and those of the newest screen first.
  $pictureQueue: '{ waiting: [], running: 0 }',
  $startPictures__deps: ['$pictureQueue'],
  $startPictures() {
    const { waiting } = pictureQueue;
    waiting.sort((one, other) => other.frame - one.frame);
    while (waiting.length && pictureQueue.running < 4) {
      ++pictureQueue.running;
      waiting.shift().start().finally(() => { --pictureQueue.running; startPictures(); });
    }
  },

  // The file is an address, or bytes if it has a size.
  LoadPicture__deps: ['$pictures', '$pictureReader', '$fetchPicture', '$pictureQueue', '$startPictures'],
  LoadPicture(number, file, size) {
    pictures.set(number, null);
    const read = found => found.then(blob => pictureReader.postMessage({ number, blob }))
      .catch(error => pictures.has(number) && pictures.set(number, { width: 0, height: 0, error: error.message }));
    if (size) return void read(Promise.resolve(new Blob([HEAPU8.slice(file, file + size)])));
    const address = UTF8ToString(file);
    pictureQueue.waiting.push({ frame: document.timeline.currentTime, start: () => read(fetchPicture(number, address)) });
    startPictures();
  },
  IsPictureLoaded__deps: ['$pictures'],
  IsPictureLoaded: number => pictures.get(number) !== null,
  PictureWidth__deps: ['$pictures'],
  PictureWidth: number => pictures.get(number).width,
  PictureHeight__deps: ['$pictures'],
  PictureHeight: number => pictures.get(number).height,
  CopyPicture__deps: ['$pictures'],
  CopyPicture: (number, pixels) => { HEAPU8.set(pictures.get(number).data, pixels); },
  ForgetPicture__deps: ['$pictures'],
  ForgetPicture: number => { pictures.delete(number); },
});
