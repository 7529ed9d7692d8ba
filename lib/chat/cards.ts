import type { SessionCardRow } from '@/lib/api/chat';

/** Something that an assistant puts into a conversation. Its fields are the server's, by `type`. */
export type ChatCard = {
  type: string;
  /** The server's id, by which a decision is told to it. */
  _dbId?: number | string;
  confirmed?: boolean;
  dismissed?: boolean;
  /** It stood in the calendar before it was changed or called off. */
  wasWritten?: boolean;
} & Record<string, unknown>;

/** A tool that an assistant suggests to open: a web page, or one of the app's own screens. */
export type PluginCard = {
  id: string;
  title: string;
  description: string;
  icon: string;
  badge: string;
  type: string;
  miniprogramPath: string;
  webUrl: string;
  navMode: string;
  /** Stands above the card. */
  reason: string;
  _dbId?: number;
};

type Fields = Record<string, unknown>;

/** What a card says under a name, as text. */
export const textIn = (card: Fields, ...names: string[]) => {
  for (const name of names) {
    const value = card[name];
    if (typeof value === 'string' ? value : typeof value === 'number') return String(value);
  }
  return '';
};

/** The day of the first thing that a card has for the calendar. */
export function firstDayOf({ entries }: ChatCard) {
  const days = (Array.isArray(entries) ? entries : []).map((entry: Fields) => textIn(entry, 'date'));
  return days.filter(Boolean).sort()[0];
}

export const cardFromEvent = (payload: Fields): ChatCard => ({
  ...payload,
  type: textIn(payload, 'type', 'card_type') || 'unknown',
  _dbId: (payload._db_id ?? payload._dbId) as ChatCard['_dbId'],
});
export const cardFromRow = ({ id, card_type, card_data, status, was_written }: SessionCardRow): ChatCard => ({
  ...card_data,
  type: card_type ?? 'unknown',
  _dbId: id,
  confirmed: status === 'confirmed',
  dismissed: status === 'dismissed',
  wasWritten: was_written,
});

const plugin = (from: Fields, reason: unknown, otherwise: Partial<PluginCard>): PluginCard => ({
  id: textIn(from, 'id') || otherwise.id || 'custom',
  title: textIn(from, 'title') || otherwise.title || '',
  description: textIn(from, 'description'),
  icon: textIn(from, 'icon') || otherwise.icon || '',
  badge: textIn(from, 'badge'),
  type: textIn(from, 'type') || 'miniprogram',
  miniprogramPath: textIn(from, 'miniprogram_path', 'miniprogramPath'),
  webUrl: textIn(from, 'web_url', 'webUrl'),
  navMode: textIn(from, 'nav_mode', 'navMode') || 'navigate',
  reason: typeof reason === 'string' ? reason : '',
});
type Suggested = { plugin?: Fields; reason?: unknown; _db_id?: number };
export const pluginFromEvent = ({ plugin: from, reason, _db_id }: Suggested): PluginCard => ({
  ...plugin(from ?? {}, reason, { title: '插件', icon: '🔮' }),
  _dbId: _db_id,
});
export const pluginFromRow = ({ id, card_type, card_data }: SessionCardRow): PluginCard => ({
  ...plugin(card_data, card_data.reason, { id: card_type, icon: '🔌' }),
  _dbId: id,
});
