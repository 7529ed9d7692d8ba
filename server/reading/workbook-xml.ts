import { posix } from 'node:path';
import { Parser } from 'htmlparser2';

/** The unpacked files of a workbook, by their names. */
export type Parts = Record<string, Uint8Array>;
export type Attributes = Record<string, string>;
type Reading = {
  open: (name: string, attributes: Attributes) => void;
  close?: (name: string, text: string) => void;
  isDone?: () => boolean;
};

const CHUNK = 1024 * 1024;

/** Calls back with plain names: some programs write "x:row" for "row", and "r:id" for "id". */
export function readXml(xml: Uint8Array | undefined, { open, close, isDone }: Reading) {
  const plain = (name: string) => name.slice(name.indexOf(':') + 1);
  let text = '';
  const parser = new Parser(
    {
      onopentag(name, attributes) {
        const entries = Object.entries(attributes).map(([key, value]) => [plain(key), value]);
        text = '';
        open(plain(name), Object.fromEntries(entries));
      },
      ontext(piece) {
        text += piece;
      },
      onclosetag(name) {
        close?.(plain(name), text);
        text = '';
      },
    },
    { xmlMode: true },
  );
  const decoder = new TextDecoder();
  for (let at = 0; at < (xml?.length ?? 0) && !isDone?.(); at += CHUNK)
    parser.write(decoder.decode(xml?.subarray(at, at + CHUNK), { stream: true }));
}

/** The parts that a part refers to, by what it calls them. */
export function targetsOf(parts: Parts, part: string) {
  const { dir, base } = posix.parse(part);
  const targets = new Map<string, string>();
  readXml(parts[`${dir}/_rels/${base}.rels`], {
    open: (_, { Id = '', Target = '' }) => targets.set(Id, posix.resolve(`/${dir}`, Target).slice(1)),
  });
  return targets;
}
