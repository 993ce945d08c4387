/**
 * Texts travel and are stored with an emoji's English name in square brackets, so that every device can
 * show the ones it has. Each entry is the character and its name.
 */
const table = `
😀 grinning face|😃 smiling face with open mouth|😄 grinning face with smiling eyes|😁 beaming face
😆 squinting laugh|😅 laugh with sweat|🤣 rolling on the floor|😂 tears of joy|🙂 slight smile|🙃 upside-down face
😉 wink|😊 smiling eyes|😇 halo|🥰 smiling face with hearts|😍 heart eyes|🤩 star-struck|😘 blowing a kiss
😗 kissing face|😚 kiss with closed eyes|😋 savouring food|😛 tongue out|😜 winking with tongue out|🤪 zany face
🤗 hug|🤭 hand over mouth|🤫 hush|🤔 thinking face|🤐 zipped mouth|🤨 raised eyebrow|😐 neutral face
😑 expressionless|😶 no mouth|😏 smirk|😒 unamused|🙄 rolling eyes|😬 grimace|😌 relieved|😔 pensive|😪 sleepy
🤤 drooling|😴 sleeping|😷 medical mask|🤒 thermometer|🤢 nauseated|🤧 sneezing|🥵 hot face|🥶 cold face|🥴 woozy
🤯 exploding head|🤠 cowboy hat|🥳 partying face|😎 sunglasses|🤓 nerd|🧐 monocle|😕 confused|😟 worried
🙁 slight frown|😮 open mouth|😯 hushed|😲 astonished|😳 flushed|🥺 pleading|😧 anguished|😨 fearful
😰 anxious with sweat|😥 sad but relieved|😢 crying|😭 loudly crying|😱 screaming|😣 persevering|😞 disappointed
😓 cold sweat|😩 weary|😫 tired|🥱 yawning|😤 huffing|😡 pouting|😠 angry|😈 smiling with horns|💀 skull
💩 pile of poo|👻 ghost|👽 alien|🤖 robot|🙈 see no evil|🙉 hear no evil|🙊 speak no evil
❤️ red heart|🧡 orange heart|💛 yellow heart|💚 green heart|💙 blue heart|💜 purple heart|🖤 black heart
💔 broken heart|💕 two hearts|💯 hundred points|💥 collision|💤 zzz|👋 waving hand|👌 ok hand|✌️ victory hand
🤞 crossed fingers|🤟 love-you gesture|🤙 call me hand|👈 pointing left|👉 pointing right|👆 pointing up
👇 pointing down|👍 thumbs up|👎 thumbs down|✊ raised fist|👊 oncoming fist|👏 clapping hands|🙌 raising hands
🤝 handshake|🙏 folded hands|💪 flexed biceps|👀 eyes|👄 mouth|🐶 dog|🐱 cat|🐰 rabbit|🐻 bear|🐼 panda|🐷 pig
🌹 rose|🌸 cherry blossom|🌻 sunflower|🍀 four leaf clover|🌞 sun with face|🌙 crescent moon|⭐ star|🌈 rainbow
☀️ sun|🌧️ rain|❄️ snowflake|🔥 fire|🍉 watermelon|🍓 strawberry|🍔 hamburger|🍕 pizza|🍜 noodles|🍣 sushi|🍰 cake
🎂 birthday cake|☕ hot drink|🍺 beer|🍻 clinking beers|🥂 clinking glasses|🍷 wine|🎉 party popper|🎈 balloon
🎁 gift|🧧 red envelope|🎤 microphone|🎵 musical note|🎸 guitar|🎮 video game|⚽ football|🏀 basketball|🏸 badminton
🚗 car|✈️ aeroplane|⛺ tent|📷 camera|📍 pin|⏰ alarm clock|💰 money bag|✅ check mark|❌ cross mark|❓ question mark
`

export interface Emoji {
  /**
   * The code points in hexadecimal, separated by spaces, as "U+2764 U+FE0F" for a red heart that
   * asks for colour.
   */
  unicode: string
  emoji: string
  /**
   * The name with its brackets, as it stands in texts: "[red heart]".
   */
  symbol: string
}

/**
 * Spreading a string walks it by code points, not UTF-16 units, so 😀 gives one "U+1F600" instead
 * of two surrogate halves.
 */
const codes = (character: string) =>
  [...character].map((part) => `U+${part.codePointAt(0)!.toString(16).toUpperCase()}`).join(' ')

/** In the order of the chat's emoji panel. */
const list: Emoji[] = table
  .trim()
  .split(/[|\n]/)
  .map((entry) => {
    // Only the first space separates character from name; the words after it are joined again, so
    // "😀 grinning face" becomes "[grinning face]".
    const [emoji, ...name] = entry.split(' ') as [string, ...string[]]
    return { unicode: codes(emoji), emoji, symbol: `[${name.join(' ')}]` }
  })

/** Asks for colour; some keyboards leave it out. */
const VARIATION = '\uFE0F'

/**
 * Drops the first variation selector, so that both spellings of an emoji lead to the same key.
 */
const plain = (emoji: string) => emoji.replace(VARIATION, '')

const symbols = new Map(list.map(({ emoji, symbol }) => [plain(emoji), symbol]))
/**
 * Gives back the table's own spelling, with its selector. Names must be unique, since a later
 * entry would replace an earlier one of the same name.
 */
const emojis = new Map(list.map(({ emoji, symbol }) => [symbol, emoji]))
/**
 * The selector is matched outside the group: the captured text is then a key of `symbols`, and no
 * invisible selector is left behind the bracketed name. Characters go into the pattern unescaped,
 * so an entry containing a regular expression sign such as * would break it.
 */
const anyEmoji = new RegExp(`(${[...symbols.keys()].join('|')})${VARIATION}?`, 'gu')

/**
 * The two directions aren't exact opposites: a heart typed without its selector comes back with
 * it, and a "[wink]" typed by hand turns into 😉.
 */
export const RongIMEmoji = {
  list,

  // The lookup can't miss, because the pattern is built from the keys of the same map.
  emojiToSymbol: (text: string) => text.replace(anyEmoji, (_, emoji: string) => symbols.get(emoji)!),

  /** Bracketed words that name no emoji stay as they were typed. */
  symbolToEmoji: (text: string) => text.replace(/\[[^[\]]+\]/g, (symbol) => emojis.get(symbol) ?? symbol),
}
