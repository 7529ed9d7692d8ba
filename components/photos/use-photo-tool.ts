/*
 * Holds the state and actions behind a photo screen: a picture is picked or shot, uploaded, and
 * its address sent with a prompt to the cutout call, which answers with the address of a new
 * picture. Saving and exporting each download that result afresh. Kinds with isAtOnce start the
 * making as soon as a picture arrives, the others wait for make(). A picture chosen before sign-in
 * is kept and started once a learner id appears.
 */
import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { agentApi } from '@/lib/api/agents';
import { downloadToCache } from '@/lib/api/download';
import { studyApi } from '@/lib/api/study';
import { logger } from '@/lib/logger';
import { usePerson } from '@/lib/person';
import { DOC_SCAN_PROMPT, PHOTO_TOOLS, type PhotoToolKind } from '@/lib/photos/tools';
import { savePhoto } from '@/lib/platform/album';
import { alert, alertError } from '@/lib/platform/dialog';
import type { LocalFile } from '@/lib/platform/form-file';
import { mayUseCamera, pickPicture, takePicture } from '@/lib/platform/picture-picker';
import { shareFile } from '@/lib/platform/share-file';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';

/** Picks a picture, has another one made of it, and keeps that. */
export function usePhotoTool(kind: PhotoToolKind, idPrompt: string) {
  const { isAtOnce, file, saved, signIn, failed } = PHOTO_TOOLS[kind];
  const navigation = useNavigation();
  const [picture, setPicture] = useState<LocalFile | null>(null);
  const [made, setMade] = useState({ of: '', address: '' });
  // A running call only sees the state of the render it started in. The ref holds the newest
  // picture's uri, so a late failure can tell whether its picture is still the one on screen.
  const shown = useRef('');
  const learnerId = usePerson()?.id;
  /** What couldn't be sent before somebody had signed in. */
  const [waiting, setWaiting] = useState<LocalFile | null>(null);
  // What was made of an earlier picture belongs to that.
  const result = picture && made.of === picture.uri ? made.address : '';

  const making = useBusy(async (picture: LocalFile) => {
    if (isAtOnce) setMade({ of: '', address: '' });
    if (!(await signedInFirst(signIn, '图片由服务器处理，需要一个账号。'))) return setWaiting(picture);
    const isWanted = () => shown.current === picture.uri && navigation.isFocused();
    // Either sign is enough: "A.PNG" without a type counts as PNG. Whatever else comes is named
    // .jpg and sent as image/jpeg, so name and type agree.
    const isPng = /\.png$/i.test(picture.name) || picture.type === 'image/png';
    const sent = await agentApi.uploadAttachment({
      ...picture,
      name: `${file}-${Date.now()}.${isPng ? 'png' : 'jpg'}`,
      type: isPng ? 'image/png' : 'image/jpeg',
    });
    if (!sent.success) {
      if (isWanted()) alert('上传失败', sent.error || '无法上传到云存储');
      return;
    }
    try {
      const prompt = kind === 'scan' ? DOC_SCAN_PROMPT : idPrompt;
      const { success, image_url, error } = await studyApi.photoCutout({ image_url: sent.cos_url, prompt });
      // Stored without asking isWanted: the uri kept beside the address stops it from showing
      // under another picture.
      if (success && image_url) setMade({ of: picture.uri, address: image_url });
      else if (isWanted()) alert(failed, error || '服务端未返回图片');
    } catch (error) {
      logger.error(`[${kind}] ${failed}`, error);
      if (isWanted()) alertError('失败', error);
    }
  });

  // Whoever comes back signed in finds it begun.
  const begin = useEffectEvent(() => {
    // Cleared right after the start, so a later change of the learner id doesn't send the same
    // picture again.
    if (waiting) making.run(waiting);
    setWaiting(null);
  });
  useEffect(() => {
    if (learnerId) begin();
  }, [learnerId]);

  const taking = useBusy(
    async (get: () => Promise<LocalFile | null>) => {
      const next = await get();
      if (!next) return;
      // Must be set before making.run, whose isWanted compares against it.
      shown.current = next.uri;
      setPicture(next);
      if (isAtOnce) making.run(next);
    },
    { failed: '没有选到图片' },
  );
  const saving = useBusy(
    async () => {
      const place = await savePhoto(await downloadToCache(result, `${saved}-${Date.now()}.png`));
      if (place) alert('成功', `已保存到${place}`);
    },
    { failed: '失败' },
  );
  const exporting = useBusy(
    async () => {
      const picture = await downloadToCache(result, `doc-scan-export-${Date.now()}.png`);
      if (!(await shareFile(picture, '导出扫描件'))) alert('提示', '当前设备不支持系统分享导出');
    },
    { failed: '失败' },
  );
  return {
    picture,
    result,
    making,
    saving,
    exporting,
    make: () => picture && making.run(picture),
    pick: () => taking.run(pickPicture),
    shoot: async () => {
      if (await mayUseCamera()) taking.run(takePicture);
      else alert('权限', '需要访问相机的权限');
    },
  };
}
