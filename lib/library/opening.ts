import type { KindTab } from './rows';

type Opening = { kind: KindTab; format?: string };

const MATERIAL: Opening = { kind: 'material' };
const FOLDERS: Opening = { kind: 'material', format: 'folder' };
const BANK: Opening = { kind: 'bank', format: 'quiz' };
const CHANNELS: Opening = { kind: 'channel' };

/** What other screens call the parts of the library that they open. */
const OPENINGS: Record<string, Opening> = {
  all: { kind: 'all' },
  ai: MATERIAL,
  cloud: MATERIAL,
  files: MATERIAL,
  material: MATERIAL,
  folders: FOLDERS,
  folder: FOLDERS,
  course: { kind: 'course', format: 'course' },
  courses: { kind: 'course' },
  bank: BANK,
  brush: BANK,
  qb: BANK,
  banks: { kind: 'bank' },
  channel: CHANNELS,
  channels: CHANNELS,
};

export const KIND_TABS: { value: KindTab; label: string }[] = [
  { value: 'all', label: '全部' },
  { value: 'channel', label: '频道' },
  { value: 'course', label: '课程' },
  { value: 'bank', label: '题库' },
  { value: 'material', label: '资料' },
];

export type Shown = { view: 'recent' | 'all'; kind: KindTab; format: string; time: string };

/** What the library shows first: the newest things, unless it was opened for a part of it. */
export function shownFirst(params: { tab: string; kind: string; source_type: string }): Shown {
  const opening = OPENINGS[params.tab];
  const ofAi = params.source_type === 'ai_generate';
  return {
    view: params.kind || ofAi || opening ? 'all' : 'recent',
    kind: KIND_TABS.find(({ value }) => value === params.kind)?.value ?? opening?.kind ?? 'all',
    format: (!ofAi && opening?.format) || 'all',
    time: 'all',
  };
}
