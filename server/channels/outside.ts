import { lookup } from 'node:dns';
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import { BlockList, isIP, type LookupFunction } from 'node:net';
import { decoded } from '../reading/decoded';
import { Refusal, refuse } from '../refusal';

/** Where the server shows a few pages of its own to be read like others. */
export const SAMPLE_SITE = '/news-site/';

const LONGEST = 2 * 1024 * 1024;
const PATIENCE = 10_000;
const MOST_TURNS = 5;

/** What lies behind the server, and not out in the open. */
const inside = new BlockList();
for (const [net, length] of [
  ...([
    ['0.0.0.0', 8],
    ['10.0.0.0', 8],
    ['100.64.0.0', 10],
    ['127.0.0.0', 8],
  ] as const),
  ...([
    ['169.254.0.0', 16],
    ['172.16.0.0', 12],
    ['192.0.0.0', 24],
    ['192.168.0.0', 16],
  ] as const),
  ...([
    ['198.18.0.0', 15],
    ['224.0.0.0', 3],
  ] as const),
] as const)
  inside.addSubnet(net, length, 'ipv4');
const outside = new BlockList();
outside.addSubnet('2000::', 3, 'ipv6');
/** These wrap an address of the older kind. */
for (const [net, length] of [
  ['2001::', 32],
  ['2002::', 16],
] as const)
  inside.addSubnet(net, length, 'ipv6');

const isOpen = (address: string) =>
  isIP(address) === 4
    ? !inside.check(address)
    : outside.check(address, 'ipv6') && !inside.check(address, 'ipv6');

const notThere = () => new Refusal(400, '打不开这个网址，请检查后重试');

/** The address that was looked at is the one that is asked: a name can't mean another one a moment later. */
const lookupOutside: LookupFunction = (name, options, answer) =>
  lookup(name, { ...options, all: true }, (error, found = []) => {
    const [first, ...more] = found.filter(({ address }) => isOpen(address));
    if (error || !first) answer(error ?? notThere(), '');
    else if (options.all) answer(null, [first, ...more]);
    else answer(null, first.address, first.family);
  });

const ask = (address: URL, lookup: LookupFunction | undefined, signal: AbortSignal) =>
  new Promise<IncomingMessage>((answer, fail) => {
    const headers = { 'user-agent': 'Quorvel', 'accept-encoding': 'identity' };
    const { get } = address.protocol === 'https:' ? https : http;
    get(address, { headers, lookup, signal }, answer).on('error', fail);
  });

export type Page = {
  /** Where it was found in the end. */
  address: URL;
  text: string;
};
export type Outside = ReturnType<typeof openOutside>;

/**
 * Reads pages that learners name. They name only what is out in the open, also where a page sends one on. The
 * server's own sample site is the one exception: its addresses begin with a slash.
 */
export function openOutside(portOf: () => number) {
  const home = () => `http://127.0.0.1:${portOf()}`;

  async function follow(address: URL, signal: AbortSignal, turns = 0): Promise<Page> {
    const isHome = address.origin === home() && address.pathname.startsWith(SAMPLE_SITE);
    const host = address.hostname.replace(/^\[|\]$/g, '');
    if (!/^https?:$/.test(address.protocol) || turns > MOST_TURNS) throw notThere();
    if (!isHome && isIP(host) && !isOpen(host)) throw notThere();
    const answer = await ask(address, isHome ? undefined : lookupOutside, signal);
    const { statusCode = 0, headers } = answer;
    if (statusCode >= 300 && statusCode < 400 && headers.location) {
      answer.destroy();
      return follow(new URL(headers.location, address), signal, turns + 1);
    }
    const pieces: Buffer[] = [];
    let size = 0;
    for await (const piece of answer) {
      size += piece.length;
      if (size > LONGEST) {
        answer.destroy();
        refuse(413, '网页太大，无法读取');
      }
      pieces.push(piece);
    }
    if (statusCode !== 200) throw notThere();
    return { address, text: decoded(Buffer.concat(pieces)) };
  }

  return {
    async read(address: string): Promise<Page> {
      try {
        return await follow(new URL(address, home()), AbortSignal.timeout(PATIENCE));
      } catch (error) {
        throw error instanceof Refusal ? error : notThere();
      }
    },
    /** An address as it is kept: the server's own without the part that changes with whoever asks. */
    kept: ({ origin, pathname, search, href }: URL) => (origin === home() ? pathname + search : href),
  };
}
