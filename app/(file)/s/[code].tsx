import { type Href, Redirect } from 'expo-router';
import { PageReader } from '@/components/document/PageReader';
import { SharedContent } from '@/components/library/SharedContent';
import { EmptyState, Loaded, LongText, Screen, ThemedText } from '@/components/ui';
import { shareRedirectApi } from '@/lib/api/share-links';
import { useLoad } from '@/lib/load';
import { goBack } from '@/lib/navigation';
import { useTextParam } from '@/lib/route-params';

/** Where the code of a poster leads: to the thing itself, or to a file that somebody hands on. */
export default function SharedByCodeScreen() {
  const shared = useLoad(shareRedirectApi.open, { code: useTextParam('code') });
  const { title = '分享', text, path, file, words } = shared.data ?? {};
  if (path) return <Redirect href={path as Href} />;
  const pages = file?.content.pages_images;
  if (pages?.length) return <PageReader title={title} load={{ ...shared, data: pages }} />;
  if (words)
    return (
      <Screen title={title}>
        <LongText
          isMarkdown
          contentContainerStyle={{ padding: 16 }}
          head={<ThemedText type="hint">{text}</ThemedText>}
        >
          {words}
        </LongText>
      </Screen>
    );
  return (
    <Screen title={file ? (text ?? title) : title}>
      <Loaded whole load={shared}>
        {() =>
          file ? (
            <SharedContent {...file} />
          ) : (
            <EmptyState title={title} description={text} ctaLabel="打开翎学" onCtaPress={goBack} />
          )
        }
      </Loaded>
    </Screen>
  );
}
