// Sounds by the browser's own mixer. It wakes with the first touch: before that browsers allow no sound.
addToLibrary({
  $sound: '{ context: null, ending: "", voices: new Map(), buffers: new Map() }',

  OpenSound__deps: ['$sound'],
  OpenSound() {
    sound.context = new AudioContext();
    // Each sound lies there in a second form too: older browsers by Apple can't read the first.
    if (!new Audio().canPlayType('audio/ogg; codecs="vorbis"')) sound.ending = '.mp3';
    const wake = () => sound.context.state === 'running' || sound.context.resume().catch(() => {});
    for (const event of ['pointerdown', 'pointerup', 'keydown']) window.addEventListener(event, wake, true);
    document.addEventListener('visibilitychange', () => document.hidden ? sound.context.suspend() : wake());
  },

  CloseSound__deps: ['$sound'],
  CloseSound() {
    sound.context.close();
    sound.voices.clear();
  },

  // The file is an address, or bytes if it has a size. What was decoded once is kept by the key, but for music: that
  // takes 30 MB, and goes when it no longer plays.
  $findSound__deps: ['$sound'],
  $findSound(key, file, size) {
    const { context, buffers } = sound;
    const name = UTF8ToString(key);
    if (!buffers.has(name)) {
      const bytes = size ? Promise.resolve(HEAPU8.slice(file, file + size).buffer)
                         : fetch(UTF8ToString(file) + sound.ending + Module.version).then(answer => answer.arrayBuffer());
      // What didn't arrive may do so the next time; what the browser can't read it never will.
      bytes.catch(() => buffers.delete(name));
      buffers.set(name, bytes.then(found => context.decodeAudioData(found)));
      buffers.get(name).then(({ duration }) => duration > 20 && buffers.delete(name),
                             error => err(`The sound ${name} can't be played: ${error.message}`));
    }
    return buffers.get(name);
  },

  PrepareSound__deps: ['$sound', '$findSound'],
  PrepareSound(address) {
    if (sound.context) findSound(address, address, 0);
  },

  StartVoice__deps: ['$sound', '$findSound'],
  StartVoice(number, key, file, size, isLooping, loudness) {
    const { context, voices } = sound;
    const voice = { gain: new GainNode(context, { gain: loudness }), pitch: 1, isLooping };
    voice.gain.connect(context.destination);
    voices.set(number, voice);
    const start = context.currentTime;
    findSound(key, file, size).then(buffer => {
      if (!voices.has(number)) return;
      voice.source = new AudioBufferSourceNode(context, { buffer, loop: voice.isLooping, playbackRate: voice.pitch });
      voice.source.connect(voice.gain);
      // One that had to be fetched joins in where it would be by now. A knock without its beginning is none.
      const late = context.currentTime - start, missed = late < 0.05 ? 0 : late;
      voice.source.start(0, voice.isLooping ? missed % buffer.duration : Math.min(missed, buffer.duration));
    }, () => {});
  },

  ChangeVoice__deps: ['$sound'],
  ChangeVoice(number, loudness, pitch, isLooping) {
    const voice = sound.voices.get(number);
    voice.gain.gain.setTargetAtTime(loudness, sound.context.currentTime, 0.01);
    Object.assign(voice, { pitch, isLooping });
    if (!voice.source) return;
    voice.source.playbackRate.value = pitch;
    voice.source.loop = isLooping;
  },

  StopVoice__deps: ['$sound'],
  StopVoice(number) {
    const voice = sound.voices.get(number);
    sound.voices.delete(number);
    voice.gain.gain.setTargetAtTime(0, sound.context.currentTime, 0.01);
    setTimeout(() => { voice.source?.stop(); voice.gain.disconnect(); }, 60);
  },
});
