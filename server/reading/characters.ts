import { raisedDigits } from '@/lib/practice/raised';

/** The characters from U+2E80 on: they look like these, and many Chinese documents are set with them. */
const RADICALS = [
  '·厂乛乚乙亻冂·刀刂卜㔾小小兀尣尢·巳幺彑彐忄心扌攵·旡日月歺母民氵氺灬爫爫丬牛犭王·目示礻·糹纟罓罒㓁冗·羊··耂肀聿肉',
  '·艹艹艹虎衤覀西见角·讠贝·车辶辶辶邑钅長镸长门·阝雨青韦页风飞食·飠饣·马骨鬼鱼鸟卤麦黄黾斉齐歯齿竜龙龜亀龟',
].join('');
const FIRST_RADICAL = 0x2e80;
/** Where Unicode has another for the ordinary one. */
const USUAL: Record<string, string> = { '⼾': '户', '⾭': '青', '〜': '～' };

/** Text with the ordinary characters in place of those that only look like them. */
export const ordinary = (text: string) =>
  text.replace(/[\u301c\u2e80-\u2fdf\uf900-\ufaff\ufb00-\ufb06\u{1d400}-\u{1d7ff}]/gu, (character) => {
    const radical = RADICALS[character.charCodeAt(0) - FIRST_RADICAL] ?? '·';
    return radical === '·' ? (USUAL[character] ?? character.normalize('NFKC')) : radical;
  });

/** By these a text is found again, however it is set. */
export const plainLetters = (text: string) => text.normalize('NFKC').replace(/[^\p{L}\p{N}]/gu, '');

/** Stands before and after the lines of a program, as in Markdown. */
export const FENCE = '```';

/** A line that begins like a heading in Markdown and is none, as a command does after its prompt: it becomes code. */
export const asWritten = (line: string) => (/^#{1,6}\s/.test(line) ? `\`${line}\`` : line);

/** Exponents come after a number, a unit or a name; after a word or a stop stands the number of a footnote. */
const BEFORE_FOOTNOTE = /(?:[\p{Script=Han}。，、；：？！”’》]|(?:(?!\p{Script=Han})\p{L}){4}[.,;:]?)\s*$/u;

/** "[1]", "[注 2]", "[4-6]" */
const MARK_OF_NOTE = /^[[【〔](?:注|note)? ?\d+(?:[-–,， ]{1,2}\d+)*[\]】〕]$/i;
/** What stands in quotes is shown as it is: "如“张三[2]提出”". */
const IN_QUOTES = /“[^”]*$/;

const [LETTERS, RAISED_LETTERS] = ['abcdefghijklmoprstuvwxyzT', 'ᵃᵇᶜᵈᵉᶠᵍʰⁱʲᵏˡᵐᵒᵖʳˢᵗᵘᵛʷˣʸᶻᵀ'];

const raisedSign = (sign: string) => raisedDigits(sign, 'sup') ?? RAISED_LETTERS[LETTERS.indexOf(sign)];

/** What stands raised after a text: exponents stay so, and the mark of a footnote goes. "5th" is none of both. */
export function raised(text: string, before: string) {
  const words = text.trim().normalize('NFKC');
  const signs = Array.from(words, raisedSign);
  if (MARK_OF_NOTE.test(words)) return IN_QUOTES.test(before) ? words : '';
  if (!words || /^[a-z]{2,}$/i.test(words) || signs.includes(undefined)) return text;
  return /\d|^[a-z]$/.test(text) && BEFORE_FOOTNOTE.test(before.slice(-8)) ? '' : signs.join('');
}

/** What stands lowered: "H₂O". */
export const lowered = (text: string) =>
  (text.trim() && raisedDigits(text.trim().normalize('NFKC'), 'sub')) || text;
