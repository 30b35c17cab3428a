// What the game asks of its page, and what the page may say to the game.
'use strict';

/** The game hears it with its next frame. */
function tell(name, text = '') {
  const texts = [name, text].map(Module.stringToNewUTF8);
  Module._TellGame(...texts);
  texts.forEach(Module._free);
}

function element(name, text, ...children) {
  const made = document.createElement(name);
  made.append(text, ...children);
  return made;
}

/** None of the game's. */
function keepKeys(element) {
  for (const kind of ['keydown', 'keyup']) element.addEventListener(kind, event => event.stopPropagation());
}

/** Asks the player in front of the game; whether they agree. */
function ask(title, text, yes) {
  const [no, agree] = [element('button', 'Cancel'), element('button', yes)];
  agree.value = 'yes';
  const form = element('form', element('h2', title), element('p', text), no, agree);
  form.method = 'dialog';
  const sheet = element('dialog', form);
  keepKeys(sheet);
  document.body.append(sheet);
  sheet.showModal();
  agree.focus();
  return new Promise(resolve => sheet.addEventListener('close', () => {
    sheet.remove();
    Module.canvas.focus();
    resolve(sheet.returnValue === 'yes');
  }));
}

/** A word at the edge of the game that goes by itself. */
function note(text, label, use) {
  document.querySelector('.note')?.remove();
  const shown = element('p', text);
  shown.className = 'note';
  shown.role = 'status';
  keepKeys(shown);
  if (use) {
    const button = element('button', label);
    button.addEventListener('click', () => { shown.remove(); use(); });
    shown.append(button);
  }
  document.body.append(shown);
  setTimeout(() => shown.remove(), 8000);
}

/** With the browser's own sheet, or else by the clipboard. */
async function share(text) {
  const news = { title: 'Pipvale', text, url: location.origin };
  try {
    if (navigator.share) return await navigator.share(news);
    await navigator.clipboard.writeText(`${text} ${news.url}`);
    note('It is copied: paste it where your friends read it.');
  } catch (error) {
    if (error.name !== 'AbortError') note('This browser doesn’t share: tell your friends of ' + news.url);
  }
}

/** Browsers share only what the player has just tapped. */
const offer = text => () => note(text, 'Tell your friends', () => share(text));

/** Sells something in the player's name, and says how it went. No money is taken. */
async function sell({ item_id: product, item_guid: item_id, store_id, click_source: source, guid }) {
  const answers = [];
  const post = async (path, order) => {
    const time = new Date().toISOString().replace(/\D/g, '') + '0';
    const body = JSON.stringify({ time, guid, ...order });
    const answer = await fetch(`api/${path}?api_token=${guid}`, { method: 'POST', body }).then(reply => reply.json());
    if (answer.status === 'error') throw new Error(`${path}: ${answer.message ?? answer.code}`);
    if (answer.events) answers.push(answer);
    return answer;
  };
  try {
    const { products } = await post('shop', { method: 'shop' });
    const { title, price } = products.find(({ id }) => id === product);
    const terms = `${price.toFixed(2)} USD\nPractice purchase: no money is taken`;
    if (!await ask(title, terms, 'Buy')) return 'purchaseCancel';
    const { payments: [payment] } = await post('shop/pay', { product });
    if (!payment) return 'purchaseFail';
    const { transaction: transaction_id } = payment;
    const { success } = await post('mobile/payment/report', { transaction_id, item_id, store_id, source, test: true });
    await post('shop/confirm', { transaction: transaction_id });
    return success ? 'purchaseSuccess' : 'purchaseFail';
  } catch (error) {
    // What has been paid for is delivered by the game, as soon as the server can be reached.
    console.warn(error);
    return 'purchaseFail';
  } finally {
    // The server tells what has happened to the player only once.
    answers.forEach(page.swf.handleEvents);
  }
}

/** The player's picture at the service where they have signed in, as the file's bytes. */
async function findPicture(profileId) {
  try {
    const { people } = await fetch('api/practice/people', { method: 'POST', body: '{}' }).then(reply => reply.json());
    const { picture } = people.find(({ id }) => id === profileId);
    const bytes = new Uint8Array(await fetch(picture).then(reply => reply.arrayBuffer()));
    return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''));
  } catch {
    return 'error';
  }
}

/** As soon as there is a page to come back to. */
async function reloadPage() {
  while (!await fetch(location.pathname, { method: 'HEAD' }).then(({ ok }) => ok, () => false)) {
    stopWith('The connection is gone. Looking for it...');
    await new Promise(resolve => setTimeout(resolve, 2000));
  }
  location.reload();
}

const action = name => () => {
  tell('CatchJsAction', name);
  Module.canvas.focus();
};

/** By these the page, and whoever adds to it, reach the game. */
const callbacks = {
  // What pages tell that the game has no use for.
  ...Object.fromEntries(['setStoreType', 'gotXpUpdate', 'gotMessages', 'updateTokens', 'handleEvents', 'playFromJS',
                         'showFreeGiftsMessage', 'showInviteFriendsMessage', 'friendsReceivedMessage',
                         'inviteFriendsCancel'].map(name => [name, () => {}])),
  ...Object.fromEntries(['purchaseBeginTopStore', 'purchaseSuccess', 'purchaseFail', 'purchaseCancel',
                         'showStoreMessage', 'updateVirtualItems', 'gotFriendsPermissions']
    .map(name => [name, action(name)])),
  profilePicture: image => tell('CatchProfilePicture', JSON.stringify(image)),
  catchPreloaderConfig: image => tell('CatchPreloaderPicture', JSON.stringify(image)),
  catchJSConfig: answer => page.swf.handleEvents(answer),
  contextMouseUp: () => Module._TellPointerLost(),
  onFocus: ({ value }) => Module._TellHidden(!value),
  onClose: () => Module._EndGame?.(),
  sendLogs: () => tell('SendLogs'),
};

const titles = { OneOnOneStateGameView: 'Pipvale: at the table', StateChallengeView: 'Pipvale: the challenge' };
const milestones = ['level 7', 'level 12', 'level 20'];
const wins = { 2: ' by a gammon', 3: ' by a backgammon' };

var page = {
  backgammon: {
    reloadPage,
    clientConfigLoaded: () => performance.mark('signed in'),
    flashLoaded: () => performance.mark('lobby'),
    stateChanged: view => { document.title = titles[view] ?? 'Pipvale'; },
    // Phones would turn the picture with the hand.
    ui: { fullScreenForChrome: () => screen.orientation?.lock?.('landscape').catch(() => {}) },
  },
  feeds: {
    levelUp: level => offer(`I have reached level ${level} at Pipvale!`)(),
    unlockLocation: offer('A new board has opened to me at Pipvale!'),
    postUserWon: (table, kind) => offer(`I have won at Pipvale${wins[kind] ?? ''}!`)(),
  },
  facebook: {
    getProfilePictureToBase64: profileId =>
      findPicture(profileId).then(data => callbacks.profilePicture({ profileId, data })),
    inviteFriends: () => share('Come and play backgammon with me at Pipvale!'),
    events: {
      log: ({ eventType }) => performance.mark(milestones[eventType]),
      publishBJBlackjack: offer('I have got a blackjack at Pipvale!'),
      publishHolBigWin: offer('I have won big at High or Low at Pipvale!'),
      publishRouletteStraight: offer('My number has come at Pipvale’s roulette!'),
      publishBigWin: offer('I have won big at Pipvale’s slots!'),
      publishDailyBonusCollect: offer('The wheel has been kind to me at Pipvale!'),
    },
  },
  bg: {
    user: { facebook: { purchase: order => { sell(order).then(outcome => callbacks[outcome]()); } } },
    swf: { call: use => use(page.swf) },
  },
  swf: {
    game: () => callbacks,
    handleEvents: answer => tell('HandleJsEvents', JSON.stringify(answer)),
    // Answered only if the game was started for testers.
    testing: () => ({ getHierarchy: () => tell('GetHierarchy'), getEcsData: () => tell('GetEcsData') }),
  },
  testing: {
    setHierarchy: text => { page.testing.hierarchy = decode(text); },
    setEcsData: text => { page.testing.ecsData = decode(text); },
  },
};

const decode = text => new TextDecoder().decode(Uint8Array.from(atob(text), character => character.charCodeAt()));

window.addEventListener('pagehide', event => { if (!event.persisted) callbacks.onClose(); });
