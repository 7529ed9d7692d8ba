import { unzipSync } from 'fflate';
import { pathFor } from '../files';
import { DRAWABLE } from './picture';
import { type Parts, readXml, targetsOf } from './workbook-xml';

/** A picture by the part of the workbook that holds it, and the cell where it stands; both count from 1. */
export type Picture = { row: number; column: number; part: string };

const MOST_BYTES = 100 * 1024 ** 2;
const POINT = 12_700;
const USUAL_HEIGHT = 15;
/** A picture that is dropped on a cell by hand often begins a little above it. */
const ABOVE = 7.5;

/** Pictures that lie over the cells, each by the one in which it begins. Rows have their heights in points. */
export function floatingOn(parts: Parts, sheet: string, heights: Map<number, number>): Picture[] {
  const drawings = [...targetsOf(parts, sheet).values()].filter((part) => /\/drawing[^/]*\.xml$/.test(part));
  return drawings.flatMap((drawing) => {
    const targets = targetsOf(parts, drawing);
    const pictures: Picture[] = [];
    let isStart = false;
    let start: Record<string, number> = {};
    readXml(parts[drawing], {
      open(name, { embed = '' }) {
        if (name === 'from') isStart = true;
        const part = name === 'blip' && targets.get(embed);
        if (!part) return;
        const { row = 0, col = 0, rowOff = 0 } = start;
        const left = (heights.get(row + 1) || USUAL_HEIGHT) - rowOff / POINT;
        pictures.push({ row: row + (left < ABOVE ? 2 : 1), column: col + 1, part });
      },
      close(name, text) {
        if (name === 'from') isStart = false;
        if (isStart) start = { ...start, [name]: Number(text) };
      },
    });
    return pictures;
  });
}

/** Pictures that were put into cells, by what the cells say: a formula, or a failure with a number. */
export function putIntoCells(parts: Parts) {
  const pictures = new Map<string, string>();
  const put = (said: string, part?: string) => part && pictures.set(said, part);

  const named = targetsOf(parts, 'xl/cellimages.xml');
  let called = '';
  readXml(parts['xl/cellimages.xml'], {
    open(tag, { name = '', embed = '' }) {
      if (tag === 'cNvPr') called = name;
      if (tag === 'blip') put(`=DISPIMG("${called}",1)`, named.get(embed));
    },
  });

  // Each list counts the places in the next one.
  const rich = 'xl/richData/richValueRel.xml';
  const targets = targetsOf(parts, rich);
  const values = listed(parts['xl/metadata.xml'], 'rc', 'v');
  const kinds = listed(parts['xl/metadata.xml'], 'rvb', 'i');
  const ids = listed(parts[rich], 'rel', 'id');
  const places: string[] = [];
  let isFirst = false;
  readXml(parts['xl/richData/rdrichvalue.xml'], {
    open(tag) {
      if (tag === 'rv') isFirst = true;
    },
    close(tag, text) {
      if (tag === 'v' && isFirst) places.push(text);
      isFirst = false;
    },
  });
  for (const [place, value] of values.entries())
    put(`#VALUE!${place + 1}`, targets.get(ids[Number(places[Number(kinds[Number(value)])])] ?? ''));
  return pictures;
}

function listed(xml: Uint8Array | undefined, tag: string, attribute: string) {
  const list: string[] = [];
  readXml(xml, { open: (name, attributes) => name === tag && list.push(attributes[attribute] ?? '') });
  return list;
}

/** The pictures of these sheets or texts that can be shown, by their part, each with a path to keep it under. */
export function unpackedPictures(bytes: Uint8Array, sheets: { pictures?: Pick<Picture, 'part'>[] }[]) {
  const wanted = new Set(sheets.flatMap(({ pictures = [] }) => pictures.map(({ part }) => part)));
  if (!wanted.size) return new Map<string, never>();
  let left = MOST_BYTES;
  const parts = unzipSync(bytes, {
    filter({ name, originalSize }) {
      if (!wanted.has(name) || !DRAWABLE.test(name.toLowerCase())) return false;
      left -= originalSize;
      return left > 0;
    },
  });
  return new Map(Object.entries(parts).map(([part, bytes]) => [part, { path: pathFor(part), bytes }]));
}
