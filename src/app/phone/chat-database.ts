import { Injectable } from '@angular/core';
import type { SQLiteDBConnection } from '@capacitor-community/sqlite';

/** The phone's own database file. Only texts bound to a statement ever reach it. */
@Injectable({ providedIn: 'root' })
export class ChatDatabase {
  private connection?: SQLiteDBConnection;

  async open(name: string, schema: string): Promise<void> {
    const { CapacitorSQLite, SQLiteConnection } = await import('@capacitor-community/sqlite');
    const sqlite = new SQLiteConnection(CapacitorSQLite);
    // An iPhone short of memory ends the page alone, and begins it anew: the old connection is still there then.
    await sqlite.checkConnectionsConsistency();
    const connection = await sqlite.createConnection(name, false, 'no-encryption', 1, false);
    await connection.open();
    await connection.execute(schema);
    this.connection = connection;
  }

  async query<Row>(statement: string): Promise<Row[]> {
    return (await this.opened().query(statement)).values ?? [];
  }

  run(statement: string, values: string[] = []): Promise<unknown> {
    return this.opened().run(statement, values);
  }

  private opened(): SQLiteDBConnection {
    if (!this.connection) throw new Error('The chat database is not open');
    return this.connection;
  }
}
