/*
 * Stores an article for each of the news site's `methods`. Most fields are carried over; the
 * address, the length and the reading time are worked out here, and the summary is the third line
 * of the content.
 */
import { SAMPLE_SITE } from '../channels/outside';
import type { Context } from '../context';
import { methods } from '../news-site/site';

/**
 * In characters: 1000 of them make 2.5 minutes, rounded up to 3.
 */
const READ_IN_A_MINUTE = 400;

/** Articles that were collected for whoever follows their source. */
export function seedArticles({ store }: Context) {
  for (const { slug, title, summary, content, category, importance, tags, published_at } of methods)
    store.articles.add({
      title,
      published_at,
      summary: content.split('\n')[2] ?? null,
      source_name: '备考方法',
      url: `${SAMPLE_SITE}methods/${slug}`,
      word_count: content.length,
      read_time_minutes: Math.ceil(content.length / READ_IN_A_MINUTE),
      ai_category: category,
      ai_importance: importance,
      ai_summary: summary,
      ai_tags: tags,
    });
}
