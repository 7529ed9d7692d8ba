import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { HtmlPage } from '@/components/media/HtmlPage';
import { EmptyState, IconButton, Loaded, Screen } from '@/components/ui';
import type { SlidesDeck } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { useLoad } from '@/lib/load';
import { backTo, lessonAt, openPath } from '@/lib/navigation';
import { parseSlidesDeckJson, slidesOf } from '@/lib/slides/deck';
import { DEMO_CUSTOM_SLIDES } from '@/lib/slides/demo';
import { buildSlidesViewerHtml, surroundingsOf } from '@/lib/slides/page';
import { SlidesTools } from './SlidesTools';

type Props = {
  contentId: number;
  nodeId: number | null;
  title: string;
  /** The slide to begin with. */
  first: number;
};

/** A deck, one slide at a time. */
export function SlidesPage({ contentId, nodeId, title, first }: Props) {
  const load = useLoad(studyApi.getContent, { content_id: contentId, node_id: nodeId });
  const [wanted, setWanted] = useState(first);
  const [hasNotes, setHasNotes] = useState(false);
  const [hasDemo, setHasDemo] = useState(false);

  const deck = parseSlidesDeckJson(load.data?.text_content);
  const own = deck ? slidesOf(deck) : [];
  const slides = hasDemo ? [...DEMO_CUSTOM_SLIDES, ...own] : own;
  const index = Math.max(0, Math.min(wanted, slides.length - 1));

  const pageOf = ({ version, theme }: SlidesDeck) => {
    const shown = hasNotes ? slides : slides.map((slide) => ({ ...slide, notes: undefined }));
    return buildSlidesViewerHtml({ version, theme, slides: shown }, index);
  };
  // The same all around it, so that no edge shows, nor a flash between two slides.
  const color = surroundingsOf(deck?.theme ?? '');
  const edit = () => openPath('/slides-edit', { contentId, nodeId: nodeId ?? undefined, title });
  return (
    <Screen
      title={title}
      onBack={backTo(lessonAt(nodeId))}
      color={color}
      right={
        load.data?.can_edit === false ? undefined : (
          <IconButton icon="create-outline" label="编辑" onPress={edit} />
        )
      }
      foot={
        deck && own.length ? (
          <SlidesTools
            contentId={contentId}
            nodeId={nodeId}
            title={title}
            deck={deck}
            place={{ index, count: slides.length, go: setWanted }}
            notes={{ value: hasNotes, onChange: setHasNotes }}
            demo={{
              value: hasDemo,
              onChange(on) {
                setHasDemo(on);
                setWanted(0);
              },
            }}
          />
        ) : undefined
      }
    >
      <Loaded whole load={load}>
        {() =>
          deck && own.length ? (
            <View style={styles.slide}>
              <HtmlPage html={pageOf(deck)} label={`第 ${index + 1} 页`} color={color} />
            </View>
          ) : (
            <EmptyState icon="easel-outline" title="暂无幻灯片" />
          )
        }
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({ slide: { flex: 1, margin: 8 } });
