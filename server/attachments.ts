import { randomBytes } from 'node:crypto';
import type { Readable } from 'node:stream';
import { type Files, pathFor } from './files';
import { refuse } from './refusal';
import type { Store, User } from './store';

const GOOD_FOR = 15 * 60_000;

type Ticket = { user_id: number; path: string; most: number; until: number };

export type Attachments = ReturnType<typeof openAttachments>;

/** Files that come in by an address of their own, made for one file and good for one use. */
export function openAttachments({ sentFiles }: Store, files: Files) {
  const tickets = new Map<string, Ticket>();
  return {
    presign(user: User, { name, type }: { name: string; type: string }, most: number) {
      for (const [key, { until }] of tickets) if (until < Date.now()) tickets.delete(key);
      const key = randomBytes(16).toString('hex');
      const path = pathFor(name, type);
      tickets.set(key, { user_id: user.id, path, most, until: Date.now() + GOOD_FOR });
      return { path, upload: `/attachments/${key}` };
    },

    async receive(key: string, body: Readable) {
      const ticket = tickets.get(key);
      tickets.delete(key);
      if (!ticket || ticket.until < Date.now()) refuse(403, '上传地址已失效，请重新上传');
      const arrived = await files.receive(body, ticket.most);
      files.keepAs(ticket.path, arrived);
      sentFiles.add({ file: ticket.path, user_id: ticket.user_id });
      return arrived.size;
    },
  };
}
