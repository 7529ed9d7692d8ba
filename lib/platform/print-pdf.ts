import { printToFileAsync } from 'expo-print';
import type { DownloadedFile } from '@/lib/api/download';

type Page = { width: number; height: number };

/** Prints a page as a PDF file. Answers null where the device keeps it by its own dialog. */
export async function printPdf(html: string, filename: string, page: Page): Promise<DownloadedFile | null> {
  const { uri } = await printToFileAsync({ html, ...page });
  return { uri, filename, mimeType: 'application/pdf' };
}
