import type { FastifyInstance } from 'fastify';
import { marked } from 'marked';
import { SAMPLE_SITE } from '../channels/outside';
import { escaped, page } from '../page';
import { gone } from '../refusal';
import { originOf } from '../route';
import { COLUMNS, comeEarly, type Report } from './site';

type Asked = { Params: { column: string; slug: string } };

const feedsOfSite = Object.entries(COLUMNS)
  .map(
    ([name, { title }]) =>
      `<link rel="alternate" type="application/rss+xml" title="${title}" href="${SAMPLE_SITE}${name}.xml" />`,
  )
  .join('');
const columnOf = (name: string) => COLUMNS[name] ?? gone('没有这个栏目');

/** A few pages with feeds, for channels to read as they read any other site. */
export async function newsSite(server: FastifyInstance) {
  server.get(SAMPLE_SITE, async (_request, reply) => {
    const columns = Object.entries(COLUMNS).map(([name, { title, reports }]) => {
      const links = reports()
        .toReversed()
        .map(
          (report) => `<li><a href="${SAMPLE_SITE}${name}/${report.slug}">${escaped(report.title)}</a></li>`,
        );
      return `<h2>${title}</h2><ul>${links.join('')}</ul>`;
    });
    const button = `<form method="post" action="${SAMPLE_SITE}next"><button>公告栏再来一条</button></form>`;
    reply.type('text/html; charset=utf-8');
    return page({ title: '备考消息', head: feedsOfSite, actions: button + columns.join(''), kind: 'site' });
  });
  server.addContentTypeParser('application/x-www-form-urlencoded', (_request, _body, done) => done(null));
  server.post(`${SAMPLE_SITE}next`, async (_request, reply) => {
    comeEarly();
    return reply.redirect(SAMPLE_SITE, 303);
  });

  server.get<Asked>(`${SAMPLE_SITE}:column.xml`, async (request, reply) => {
    const { title, about, reports } = columnOf(request.params.column);
    const site = `${originOf(request)}${SAMPLE_SITE}`;
    const item = ({ slug, title, summary, published_at }: Report) => `
    <item>
      <title>${escaped(title)}</title>
      <link>${site}${request.params.column}/${slug}</link>
      <description>${escaped(summary)}</description>
      <pubDate>${new Date(published_at).toUTCString()}</pubDate>
    </item>`;
    reply.type('application/rss+xml; charset=utf-8');
    const latest = reports().toSorted((one, other) => other.published_at.localeCompare(one.published_at));
    return `<?xml version="1.0" encoding="UTF-8"?>
<rss version="2.0">
  <channel>
    <title>${title}</title>
    <link>${site}</link>
    <description>${about}</description>${latest.map(item).join('')}
  </channel>
</rss>
`;
  });
  server.get<Asked>(`${SAMPLE_SITE}:column/:slug`, async ({ params }, reply) => {
    const { reports } = columnOf(params.column);
    const report = reports().find(({ slug }) => slug === params.slug) ?? gone('文章不存在');
    reply.type('text/html; charset=utf-8');
    return page({ title: report.title, actions: await marked(report.content), kind: 'site' });
  });
}
