// Pictures by the browser's decoder, which works beside the page.
addToLibrary({
  $pictures: 'new Map()',
  $pictureSheet: 'new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })',

  // The file is an address, or bytes if it has a size.
  LoadPicture__deps: ['$pictures', '$pictureSheet'],
  LoadPicture(number, file, size) {
    const found = size ? Promise.resolve(new Blob([HEAPU8.slice(file, file + size)]))
                       : fetch(UTF8ToString(file), { headers: { Accept: 'image/webp, */*' } }).then(answer => {
                           if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
                           return answer.blob();
                         });
    pictures.set(number, null);
    found.then(blob => createImageBitmap(blob)).then(picture => {
      if (!pictures.has(number)) return;
      const { width, height } = picture;
      Object.assign(pictureSheet.canvas, { width, height });
      pictureSheet.drawImage(picture, 0, 0);
      picture.close();
      pictures.set(number, pictureSheet.getImageData(0, 0, width, height));
    }).catch(error => pictures.has(number) && pictures.set(number, { width: 0, height: 0, error: error.message }));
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
