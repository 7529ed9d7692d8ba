import { useNavigation } from 'expo-router';
import { useRef, useState } from 'react';
import { Loaded, later, Screen, Spinner } from '@/components/ui';
import { cloudDriveApi } from '@/lib/api/cloud-drive';
import { wordsOf } from '@/lib/error-words';
import { reloadShown, useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import { leaveFor } from '@/lib/navigation';
import { choose } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';

const WebPage = later(() => import('@/components/media/WebPage'));

export default function BaiduNetdiskOAuthScreen() {
  const { tint } = usePalette();
  const [state] = useState(() => `app_${Date.now()}`);
  const links = useLoad(cloudDriveApi.getBaiduAuthorizeUrl, { state }, { once: true });
  const [isLoading, setIsLoading] = useState(false);
  const hasReturned = useRef(false);
  const navigation = useNavigation();

  /** To the netdisk beneath; whoever has left this page meanwhile stays where they are. */
  function leave() {
    if (!navigation.isFocused()) return;
    leaveFor('/baidu-netdisk');
  }

  async function refuse(reason: string) {
    if (!navigation.isFocused()) return;
    await choose({ title: '授权失败', message: reason, choices: [{ label: '好', value: null }] });
    leave();
  }

  /** Exchanges what the netdisk's page answered for a connection. */
  async function connect(answer: URLSearchParams) {
    const refusal = answer.get('error_description') || answer.get('error');
    const code = answer.get('code');
    if (refusal) return refuse(refusal);
    if (!code) return refuse('回调缺少 code 参数');
    try {
      await cloudDriveApi.exchangeBaiduCode({ code, state: answer.get('state') });
      reloadShown(cloudDriveApi.getBaiduStatus);
      leave();
    } catch (error) {
      logger.error('exchangeBaiduCode 失败', error);
      refuse(wordsOf(error, '换取 token 失败'));
    }
  }

  /** Whether the address is the one that the netdisk's page returns to; it counts once. */
  function takeReturn(address: string) {
    if (!links.data || !address.startsWith(links.data.redirect_uri)) return false;
    if (!hasReturned.current) connect(new URL(address).searchParams);
    hasReturned.current = true;
    return true;
  }

  return (
    <Screen title="授权百度网盘" right={isLoading ? <Spinner /> : undefined}>
      <Loaded load={links}>
        {({ authorize_url }) => (
          <WebPage
            isTrusted
            url={authorize_url}
            color={tint}
            onLoading={setIsLoading}
            mayOpen={(address) => !takeReturn(address)}
            onNavigation={({ url }) => url && takeReturn(url)}
          />
        )}
      </Loaded>
    </Screen>
  );
}
