import { router } from 'expo-router';
import { useEffect } from 'react';
import { ACCENT } from '@/components/library/accent';
import { FolderKnowledgePreview } from '@/components/library/FolderKnowledgePreview';
import { childRowOf } from '@/components/library/FolderRow';
import { Button, IconButton, Loaded, Screen } from '@/components/ui';
import type { SharedFolderPreview } from '@/lib/api/library';
import { loadable } from '@/lib/api/loadable';
import { studyApi } from '@/lib/api/study';
import { resolvedFormatKey } from '@/lib/library/formats';
import { useClaimFolder } from '@/lib/library/use-claim-folder';
import { useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import { alert } from '@/lib/platform/dialog';
import { shareText } from '@/lib/platform/share-text';
import { useTextParam } from '@/lib/route-params';
import { tracker } from '@/lib/tracking/tracker';

const readSharedFolder = loadable('shared folder', async (token: string) => {
  if (!token) throw new Error('缺少分享令牌');
  return studyApi.getSharedFolderPreview({ token });
});

export default function SharedFolderByTokenScreen() {
  const token = useTextParam('token').trim();
  const shared = useLoad(readSharedFolder, token);
  const { claiming, claim, see } = useClaimFolder(token);
  useEffect(() => logger.info('[FolderRoute] 进入分享文件夹预览页 folder/shared/[token]', token), [token]);

  const title = shared.data?.folder.title;
  const share = () => {
    if (!title) return;
    tracker.trackClick('share', { source: 'shared_folder', folder_token: token });
    shareText(`「${title}」学习资料夹分享\n打开翎学 App → 发现 → 学习，或直接使用分享口令：${token}`).catch(
      () => {},
    );
  };

  return (
    <Screen
      title="资料库"
      right={<IconButton icon="share-social-outline" label="分享" disabled={!title} onPress={share} />}
      foot={
        shared.data ? (
          <Button
            title={shared.data.is_claimed ? '去查看' : '领取到我的云端目录'}
            busy={claiming}
            onPress={shared.data.is_claimed ? see : () => claim().then(shared.reload)}
            style={{ backgroundColor: ACCENT }}
          />
        ) : undefined
      }
    >
      <Loaded whole load={shared}>
        {(preview) => <Preview {...preview} token={token} />}
      </Loaded>
    </Screen>
  );
}

function Preview({
  token,
  folder,
  author,
  children,
  contents,
  ...counts
}: SharedFolderPreview & { token: string }) {
  const total = counts.contents_count ?? contents.length;
  const free = Math.min(counts.preview_unlocked_count ?? 2, total);
  return (
    <FolderKnowledgePreview
      mode="shared"
      folder={{
        title: folder.title,
        description: folder.description,
        contentsCount: total,
        childrenCount: counts.children_count ?? children.length,
        forkCount: folder.fork_count,
        authorName: author?.nickname,
      }}
      childrenRows={children.map(childRowOf)}
      contentRows={contents.map(({ content_type, cover = null, ...row }) => ({
        ...row,
        formatKey: resolvedFormatKey({ content_format: content_type, file_url: cover }),
        previewUri: cover,
      }))}
      hintIconName="eye-outline"
      hintText={counts.is_claimed ? '这个文件夹已经在你的云端目录里了。' : trialText(free, total)}
      onOpenChild={() => alert('提示', '子文件夹需在「领取到我的云端目录」后，在文件区中浏览。')}
      onOpenContent={({ id }) =>
        router.push({
          pathname: '/folder/shared/[token]/content/[contentId]',
          params: { token, contentId: id },
        })
      }
    />
  );
}

/** What can be read before the folder is claimed, which may be all that lies in it. */
function trialText(free: number, total: number) {
  if (free < total) return `免费试看前 ${free} 条内容；领取后可查看全部 ${total} 条并保存到云端。`;
  return `${total ? `免费试看这 ${total} 条内容；` : ''}领取后可保存到云端。`;
}
