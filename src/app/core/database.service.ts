import { inject, Injectable, signal } from '@angular/core';
import { ChatDatabase } from '../phone/chat-database';
import { Phone } from '../phone/phone';

export interface ChatMessage {
  id?: number;
  sender: 'me' | 'them';
  message: string;
}

const SCHEMA = `CREATE TABLE IF NOT EXISTS chats (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  sender TEXT NOT NULL,
  message TEXT NOT NULL
);`;

/** The conversation with the assistant: a phone keeps it between runs, a browser until the app ends. */
@Injectable({ providedIn: 'root' })
export class DatabaseService {
  private readonly database = inject(ChatDatabase);
  private readonly isPhoneApp = inject(Phone).isPhoneApp;

  private opened?: Promise<void>;

  private readonly messages = signal<readonly ChatMessage[]>([]);
  readonly chat = this.messages.asReadonly();

  /** Opens the store and reads what it holds, once: whatever is said from then on stands in `chat`. */
  async initializePlugin(): Promise<void> {
    if (!this.isPhoneApp) return;
    await (this.opened ??= this.database.open('mychatdb', SCHEMA).then(() => this.loadChats()));
  }

  addChat(sender: ChatMessage['sender'], message: string): Promise<unknown> {
    this.messages.update((messages) => [...messages, { sender, message }]);
    return this.run('INSERT INTO chats (sender, message) VALUES (?, ?)', [sender, message]);
  }

  async removeChat(): Promise<void> {
    this.messages.set([]);
    await this.run('DELETE FROM chats');
  }

  private async loadChats(): Promise<void> {
    this.messages.set(await this.database.query('SELECT * FROM chats ORDER BY id'));
  }

  private async run(statement: string, values?: string[]): Promise<unknown> {
    return this.isPhoneApp ? this.database.run(statement, values) : undefined;
  }
}
