import { Parser, parseFeed } from 'htmlparser2';
import type { ChannelSource, FeedCandidate } from '@/lib/api/channels';
import { clip } from '@/lib/text';
import { textOfHtml } from '../reading/html';
import { refuse } from '../refusal';
import type { Outside, Page } from './outside';
import type { SourceItem } from './records';

type Found = Pick<SourceItem, 'link' | 'title' | 'summary' | 'source' | 'source_kind' | 'published_at'>;

const MOST_ITEMS = 100;
const LONGEST_TITLE = 120;
const LONGEST_SUMMARY = 300;
/** A shorter link says "more" or "next", and names no article. */
const SHORTEST_TITLE = 8;

type Link = { address: string; title: string; type: string; isFeed: boolean };

/** What a page links to, by its own words or as the feed that goes with it. */
function linksIn(html: string) {
  const links: Link[] = [];
  let heading = '';
  let reads: 'heading' | 'link' | null = null;
  const parser = new Parser({
    onopentag(name, { href = '', rel = '', type = '', title = '' }) {
      if (name === 'title') reads = 'heading';
      if (name === 'a') reads = 'link';
      if (!href || (name !== 'a' && name !== 'link')) return;
      const isFeed = name === 'link' && /alternate/i.test(rel) && /rss|atom/i.test(type);
      if (name === 'a' || isFeed) links.push({ address: href, title, type, isFeed });
    },
    ontext(words) {
      const last = links.at(-1);
      if (reads === 'heading') heading += words;
      if (reads === 'link' && last && !last.isFeed) last.title += words;
    },
    onclosetag(name) {
      if (name === 'title' || name === 'a') reads = null;
    },
  });
  parser.end(html);
  return { heading: oneLine(heading), links };
}

const oneLine = (text = '') => text.replace(/\s+/g, ' ').trim();
const wordsIn = (html = '') => oneLine(textOfHtml(html));
const addressIn = (text: string, { address }: Page) => {
  const url = URL.parse(text, address.href);
  return url && /^https?:$/.test(url.protocol) ? url : null;
};

export type Sources = ReturnType<typeof openSources>;

/** What is new in the places that feeds read. */
export function openSources(outside: Outside) {
  function itemsOf(page: Page, source_kind: ChannelSource['kind']): Found[] {
    const feed = parseFeed(page.text);
    if (feed) {
      const source = oneLine(feed.title) || page.address.hostname;
      return feed.items.flatMap(({ title, link = '', description, pubDate }) => {
        const address = addressIn(link, page);
        if (!address) return [];
        const summary = clip(wordsIn(description), LONGEST_SUMMARY, '…');
        return {
          source,
          source_kind,
          summary,
          link: outside.kept(address),
          title: clip(wordsIn(title) || summary || address.href, LONGEST_TITLE, '…'),
          published_at: pubDate && !Number.isNaN(pubDate.getTime()) ? pubDate.toISOString() : null,
        };
      });
    }
    const { heading, links } = linksIn(page.text);
    return links.flatMap(({ address, title, isFeed }) => {
      const url = addressIn(address, page);
      const words = oneLine(title);
      if (isFeed || words.length < SHORTEST_TITLE || url?.host !== page.address.host) return [];
      const named = { source: heading || url.hostname, title: clip(words, LONGEST_TITLE, '…') };
      return { ...named, source_kind, summary: '', link: outside.kept(url), published_at: null };
    });
  }

  return {
    /** The feeds behind an address: itself, or those that the page names. */
    async feedsBehind(address: string): Promise<FeedCandidate[]> {
      const page = await outside.read(address);
      const feed = parseFeed(page.text);
      if (feed) return [{ url: outside.kept(page.address), title: oneLine(feed.title) }];
      return linksIn(page.text).links.flatMap(({ address, title, isFeed }) => {
        const url = isFeed && addressIn(address, page);
        return url ? { url: outside.kept(url), title: oneLine(title) } : [];
      });
    },
    async itemsIn({ kind, url }: ChannelSource): Promise<Found[]> {
      if (kind === 'wechat_mp') refuse(400, '公众号需要先配置 RSS 桥');
      return itemsOf(await outside.read(url), kind).slice(0, MOST_ITEMS);
    },
    /** The words of an article, without its own heading. */
    async articleAt(link: string, title: string) {
      const { text } = await outside.read(link);
      const lines = textOfHtml(text).split('\n');
      return lines.filter((line) => line.replace(/^#+ /, '') !== title).join('\n\n');
    },
  };
}
