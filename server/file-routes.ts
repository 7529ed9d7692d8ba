import { createReadStream } from 'node:fs';
import { resolve } from 'node:path';
import folder from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import type { Context } from './context';
import { gone } from './refusal';

/** What is kept under an address never changes. */
const FOR_GOOD = 'private, max-age=31536000, immutable';

/** Kept files by their addresses, with the pictures of their pages, and new ones that are sent in as they are. */
export async function fileRoutes(server: FastifyInstance, { files, reader, attachments }: Context) {
  await server.register(folder, {
    root: resolve(files.folder),
    prefix: '/uploads/',
    cacheControl: false,
    setHeaders(reply, path) {
      reply.setHeader('cache-control', FOR_GOOD);
      reply.setHeader('x-content-type-options', 'nosniff');
      // The app shows files in a frame that belongs to no site, where a player may read only what is open to all.
      reply.setHeader('access-control-allow-origin', '*');
      // Whatever people upload must not run as a page of this site. Browsers show no PDF in a sandbox.
      if (!path.endsWith('.pdf')) reply.setHeader('content-security-policy', 'sandbox');
    },
  });

  server.get<{ Params: { file: string; picture: string } }>(
    '/uploads/:file/:picture',
    async (request, reply) => {
      const { picture } = request.params;
      const file = `/uploads/${request.params.file}`;
      const names = file.endsWith('.pdf') ? /^page-[1-9]\d{0,4}\.jpg$/ : /^small\.jpg$/;
      if (!names.test(picture) || !files.has(file)) gone('没有这张图片');
      const drawn = await reader.picture(file, picture).catch(() => gone('没有这张图片'));
      return reply.type('image/jpeg').header('cache-control', FOR_GOOD).send(createReadStream(drawn));
    },
  );

  // The bytes of a file go straight to the disk, whatever type they are said to have.
  server.removeAllContentTypeParsers();
  server.addContentTypeParser('*', (_request, _body, done) => done(null));
  server.put<{ Params: { key: string } }>('/attachments/:key', async (request) =>
    String(await attachments.receive(request.params.key, request.raw)),
  );
}
