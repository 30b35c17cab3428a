// Reads pictures beside the page: the game goes on meanwhile.
'use strict';

const sheet = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });

async function read(blob) {
  const picture = await createImageBitmap(blob), { width, height } = picture;
  Object.assign(sheet.canvas, { width, height });
  sheet.drawImage(picture, 0, 0);
  picture.close();
  return { width, height, data: sheet.getImageData(0, 0, width, height).data };
}

onmessage = ({ data: { number, blob } }) => read(blob).then(
  picture => postMessage({ number, picture }, [picture.data.buffer]),
  error => postMessage({ number, picture: { width: 0, height: 0, error: error.message } }));
