import { inject, Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { ChatDatabase } from '../phone/chat-database';
import { Phone } from '../phone/phone';

export interface ChatMessage {
  id?: number;
  sender: 'me' | 'them';
  message: string;
}

/** A phone's store publishes a record, a browser's a bare list. */
export type Conversation = { values: ChatMessage[] } | ChatMessage[];

const SCHEMA = `CREATE TABLE IF NOT EXISTS chats (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  sender TEXT NOT NULL,
  message TEXT NOT NULL
);`;

/** The conversation with the assistant, kept between runs on a phone and forgotten in a browser. */
@Injectable({ providedIn: 'root' })
export class DatabaseService {
  private readonly database = inject(ChatDatabase);
  private readonly isPhoneApp = inject(Phone).isPhoneApp;

  private opened?: Promise<void>;

  readonly chat = new BehaviorSubject<Conversation>(this.isPhoneApp ? { values: [] } : []);

  /** Opens the store unless that has been done, and reads what it holds by now. */
  async initializePlugin(): Promise<void> {
    if (!this.isPhoneApp) return;
    this.opened ??= this.database.open('mychatdb', SCHEMA);
    await this.opened;
    await this.loadChats();
  }

  async loadChats(): Promise<void> {
    if (!this.isPhoneApp) return;
    this.chat.next({ values: await this.database.query('SELECT * FROM chats ORDER BY id') });
  }

  async addChat(sender: ChatMessage['sender'], msg: string): Promise<unknown> {
    if (!this.isPhoneApp) return undefined;
    return this.database.run('INSERT INTO chats (sender, message) VALUES (?, ?)', [sender, msg]);
  }

  async removeChat(): Promise<unknown> {
    if (!this.isPhoneApp) return undefined;
    const answer = await this.database.run('DELETE FROM chats');
    this.chat.next({ values: [] });
    return answer;
  }
}
