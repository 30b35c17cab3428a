// Letters by the browser: it measures, shapes and draws them. A sheet is a canvas whose pixels the game takes. All
// canvases are read often: were only one of them with the graphics card, each sheet would wait for it.
addToLibrary({
  $letters: 'new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })',
  $sheet: 'new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })',
  // Returns how much each letter must still move away from the next: not every browser does that itself.
  $textFont__deps: ['$letters'],
  $textFont: (font, spacing) => {
    letters.font = UTF8ToString(font);
    if (!('letterSpacing' in letters)) return spacing;
    letters.letterSpacing = spacing + 'px';
    return 0;
  },

  TextWidth__deps: ['$letters', '$textFont'],
  TextWidth(font, spacing, text) {
    const gap = textFont(font, spacing), written = UTF8ToString(text);
    return letters.measureText(written).width + gap * [...written].length;
  },

  StartSheet__deps: ['$letters', '$sheet'],
  StartSheet(width, height) {
    for (const canvas of [letters.canvas, sheet.canvas]) Object.assign(canvas, { width, height });
  },

  // Colours are numbers 0xRRGGBBAA, places are those of the text.
  PutText__deps: ['$letters', '$textFont'],
  PutText(font, spacing, text, isLeftwards, isUnderlined, color, x, y, width, density, left, top) {
    letters.setTransform(density, 0, 0, density, -left * density, -top * density);
    const gap = textFont(font, spacing), written = UTF8ToString(text);
    letters.direction = isLeftwards ? 'rtl' : 'ltr';
    letters.textAlign = 'left';
    letters.fillStyle = '#' + (color >>> 0).toString(16).padStart(8, '0');
    if (!gap || isLeftwards) letters.fillText(written, x, y);
    else [...written].forEach((letter, i, all) =>
      letters.fillText(letter, x + letters.measureText(all.slice(0, i).join('')).width + gap * i, y));
    if (isUnderlined) letters.fillRect(x, y + 2, width, 1.5);
  },

  PutPicture__deps: ['$letters'],
  PutPicture(pixels, pictureWidth, pictureHeight, x, y, width, height, density, left, top) {
    const picture = new OffscreenCanvas(pictureWidth, pictureHeight);
    const content = new Uint8ClampedArray(HEAPU8.slice(pixels, pixels + pictureWidth * pictureHeight * 4).buffer);
    picture.getContext('2d', { willReadFrequently: true }).putImageData(new ImageData(content, pictureWidth, pictureHeight), 0, 0);
    letters.setTransform(density, 0, 0, density, -left * density, -top * density);
    letters.drawImage(picture, x, y, width, height);
  },

  // The shape of what has been put down, in one colour and so far away, beneath all else.
  PutShape__deps: ['$letters', '$sheet'],
  PutShape(color, x, y) {
    const { width, height } = letters.canvas;
    const shape = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
    shape.drawImage(letters.canvas, 0, 0);
    shape.globalCompositeOperation = 'source-in';
    shape.fillStyle = '#' + (color >>> 0).toString(16).padStart(8, '0');
    shape.fillRect(0, 0, width, height);
    sheet.drawImage(shape.canvas, x, y);
  },

  TakeSheet__deps: ['$letters', '$sheet'],
  TakeSheet(pixels) {
    const { width, height } = sheet.canvas;
    sheet.drawImage(letters.canvas, 0, 0);
    HEAPU8.set(sheet.getImageData(0, 0, width, height).data, pixels);
  },
});
